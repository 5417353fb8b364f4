/*
 * Fills a sample account with an eczema history: flares at several places, with intensities,
 * drawings, photos and treatments. The symptom comes first, then its flares with their media, and
 * the treatments last, because their due days are worked out from the flares. Everything is dated
 * relative to the sample calendar and saved through the same functions the routes use. Treatments
 * are marked directly, without the check that a request would get.
 */
import type { Episode } from '#/apps/health/records.ts';
import type { TreatmentSchedule } from '#/apps/health/remedies/records.ts';
import { type Stroke, strokeWidths } from '#/apps/health/symptoms/drawing/records.ts';
import { findBodyPlace } from '#/apps/health/symptoms/places/bodyPlaces.ts';
import { defaultFlareReminders, defaultSymptomSettings } from '#/apps/health/symptoms/records.ts';
import { instantAt } from '../../days.ts';
import { drawPng } from '../../drawnFiles.ts';
import { seededRandom } from '../../sampling.ts';
import type { Health } from '../area.ts';
import { addAsNeededMedicine } from '../medicines/stored.ts';
import type { SampleCalendar } from '../sampleCalendar.ts';
import { addEpisode, daysOfEpisode } from './episodes.ts';
import { addPhoto, saveDrawing } from './media.ts';
import { addMark, isDue, treatmentsOf } from './plan.ts';
import { remedyFor, saveSchedule } from './remedies.ts';
import { sampleGroup, sampleId } from './sampleHeadaches.ts';
import { type StoredSymptom, saveSymptom } from './symptoms.ts';

const where = sampleGroup(521, 'Where', 'icon:map-pin', { Eyelids: 'icon:eye' });
const causes = sampleGroup(522, 'Might be from', 'icon:zap', {
  'Cleaning the flat': 'icon:sparkles',
  'Cold wind': 'icon:wind',
  Stress: 'icon:briefcase',
  Wool: 'icon:shirt',
});

/** `x` and `y` are the centre of the patch on the picture of its place. Without `days` it is still open. */
const flares = [
  { place: 'back-of-knee-left', ago: 338, days: 9, worst: 5, x: 0.34, y: 0.58 },
  { place: 'hand-back-right', ago: 291, days: 12, worst: 6, x: 0.5, y: 0.62 },
  { place: 'neck', ago: 226, days: 5, worst: 3, x: 0.53, y: 0.62 },
  { place: 'hand-back-right', ago: 158, days: 8, worst: 5, x: 0.58, y: 0.58 },
  { place: 'back-of-knee-left', ago: 117, days: 14, worst: 7, x: 0.35, y: 0.61 },
  { place: 'neck', ago: 84, days: 6, worst: 4, x: 0.46, y: 0.65 },
  { place: 'hand-back-right', ago: 52, days: 10, worst: 7, x: 0.52, y: 0.68 },
  { place: 'hand-back-right', ago: 6, worst: 7, x: 0.54, y: 0.62, uuid: sampleId(523) },
  { place: 'back-of-knee-left', ago: 2, worst: 4, x: 0.34, y: 0.58, uuid: sampleId(524) },
];

export function writeSampleFlares(health: Health, calendar: SampleCalendar): void {
  const { at, day } = calendar;
  // Causes are drawn in the order of the flares, so inserting one in the middle can change the
  // causes of those after it.
  const { pick } = seededRandom('flares');
  const eczema = saveSymptom(
    health,
    {
      ...defaultSymptomSettings,
      name: 'Eczema',
      order: 1,
      archived: false,
      icon: 'icon:hand',
      episode_word: 'flare',
      several_at_once: true,
      map: 'body',
      groups: [where, causes],
      place_group_uuid: where.uuid,
      flare_reminders: { ...defaultFlareReminders(), enabled: true },
    },
    sampleId(520),
  );

  const episodes = flares.map(({ place, ago, days, worst, x, y, uuid }) => {
    // An open flare has lived as many days as have passed since it began, so its last reading is
    // from yesterday evening and none lies in the future. With a worst value of 7, the first six
    // days come to 5, 6, 7, 6, 5 and 4.
    const lived = days ?? ago;
    // Worst on its third day, then fading.
    const intensityOn = (passed: number) =>
      Math.max(1, worst - Math.ceil(Math.abs(passed - 2) * 0.7));
    // The reading of the fourth day is left out, so the sample also has a gap. A flare from 338
    // days ago that lasted 9 days ends 329 days ago.
    const episode = addEpisode(health, {
      uuid,
      symptom_uuid: eczema.uuid,
      started_at: at(ago, '08:15'),
      ended_at: days ? at(ago - days, '21:30') : null,
      details: {
        place: { key: place, name: findBodyPlace(place)?.name ?? place },
        intensity_updates: Array.from({ length: lived }, (_day, passed) => ({
          at: at(ago - passed, '20:10'),
          intensity: intensityOn(passed),
        })).filter((_reading, passed) => passed !== 3),
        grouped_labels: [
          { group_uuid: causes.uuid, name: causes.name, labels: [pick(causes.tags).label] },
        ],
        note: null,
      },
    });
    // Drawings are made on the first, third and sixth day, as far as the flare got. One that began
    // two days ago has just the first.
    for (const passed of [0, 2, 5].filter((passed) => passed < lived)) {
      const size = intensityOn(passed);
      // The patch grows with the intensity: 5 gives a radius of 0.07 and 7 gives 0.098, as shares
      // of the picture.
      const strokes = [patch(x, y, size * 0.014)];
      saveDrawing(health, episode.uuid, { date: day(ago - passed), strokes });
      // Photos exist for the hand alone. Its past flares have one from the first day, and the open
      // one has all three, which shows a course over time.
      if (place !== 'hand-back-right' || (days && passed > 0)) continue;
      const photo = { type: 'image/png', bytes: skinPhoto(size) };
      addPhoto(
        health,
        episode.uuid,
        { original: photo, preview: photo },
        at(ago - passed, '20:12'),
      );
    }
    return episode;
  });
  writeTreatments(health, calendar, eczema, episodes);
}

function writeTreatments(
  health: Health,
  { at, day, today, isPast }: SampleCalendar,
  eczema: StoredSymptom,
  episodes: readonly Episode[],
): void {
  const { chance } = seededRandom('treatments');
  // One day before the flare that began 52 days ago. Older flares had ended by then, so three
  // flares are treated.
  const since = day(53);
  const cream = addAsNeededMedicine(health, {
    name: 'Hydrocortisone cream',
    strength: '1%',
    form: 'other',
    color: 2,
    starts_on: since,
  });
  // The start is passed explicitly. The default would be the current time, and then no past day
  // would count as due and no treatment could be marked.
  const schedule = (choice: Parameters<typeof remedyFor>[2], own: Partial<TreatmentSchedule>) =>
    saveSchedule(
      health,
      eczema,
      remedyFor(health, eczema, choice),
      { ...daily, ...own },
      at(53, '00:00'),
    );
  schedule({ medicine_uuid: cream.uuid }, { times: ['09:00', '21:00'], stop_after_days: 14 });
  // Scheduled for the whole hand, which also covers a flare on its back. In the ten-day flare this
  // falls on flare days 1, 5 and 9.
  schedule(
    { action: 'Cotton gloves overnight' },
    { every: 4, times: ['21:30'], places: ['hand-right'] },
  );
  // It has no schedule, so the loop below passes over it.
  remedyFor(health, eczema, { action: 'Cool cloth' });

  for (const treatment of treatmentsOf(health, eczema)) {
    const dueDays = episodes.flatMap((episode) =>
      daysOfEpisode(health, episode, since, today).filter((date) =>
        isDue(health, treatment, episode, date),
      ),
    );
    // The two open flares overlap, so the same day can be due for both. The set keeps it from
    // being recorded twice.
    for (const date of new Set(dueDays)) {
      for (const time of treatment.schedule.times) {
        const instant = instantAt(date, time, health.zone);
        // Times still to come stay open. From two days ago onwards everything past is done, while
        // older ones have an 85 percent chance, which leaves some missed treatments in the record.
        const wasDone = isPast(instant) && (date > day(3) || chance(0.85));
        if (wasDone) addMark(health, treatment, date, time, instant);
      }
    }
  }
}

/**
 * The base that both sample schedules are laid over. Its times are empty, so a schedule must bring
 * its own.
 */
const daily: TreatmentSchedule = {
  mode: 'every',
  every: 1,
  weekdays: [],
  times: [],
  places: null,
  stop_after_days: null,
  reminder_level: null,
};

/** An uneven spiral, like a patch filled in with a finger. */
function patch(x: number, y: number, radius: number): Stroke {
  // Forty points at 0.55 radians apart make about three and a half turns. The reach grows up to
  // point 28, and the rest go round the rim to close the shape.
  const points = Array.from({ length: 40 }, (_point, index) => {
    const angle = index * 0.55;
    // The sine adds three bulges per turn of up to 16 percent. The radius shifts them, so patches
    // of different sizes don't look alike.
    const reach = radius * Math.min(1, index / 28) * (1 + 0.16 * Math.sin(angle * 3 + radius * 90));
    const rounded = (share: number) => Math.round(share * 1000) / 1000;
    // The patch is a fifth narrower than it is tall.
    return {
      x: rounded(x + Math.cos(angle) * reach * 0.8),
      y: rounded(y + Math.sin(angle) * reach),
    };
  });
  return { tool: 'pencil', width: strokeWidths.pencil, points };
}

/** By severity. They are generated once for all servers of a test run. */
const skinPhotos = new Map<number, Uint8Array>();

/**
 * Draws a reddened patch on skin, once per intensity, and returns the kept picture afterwards.
 */
function skinPhoto(intensity: number): Uint8Array {
  const { next } = seededRandom('skin');
  const photo =
    skinPhotos.get(intensity) ??
    drawPng(160, 160, (x, y) => {
      const angle = Math.atan2(y - 0.5, x - 0.5);
      // Two waves make the outline uneven, between 0.78 and 1.22 times the plain radius.
      const edge = 1 + 0.14 * Math.sin(angle * 3 + intensity) + 0.08 * Math.sin(angle * 7);
      // Scaled so that 1 is the outline. At intensity 7 the plain radius is 0.365 of the picture,
      // so the patch stays inside it.
      const distance = Math.hypot(x - 0.5, y - 0.5) / ((0.12 + intensity * 0.035) * edge);
      // Full strength up to a distance of 0.625, then fading to nothing at 1.25, so the patch has
      // a soft rim. The random part makes it speckled.
      const red = Math.min(1, Math.max(0, 1.25 - distance) * 1.6) * (0.55 + next() * 0.3);
      // Light falls from the upper left. Its peak of 1.02 brings the brightest channel to about
      // 237, still below 255.
      const light = 1.02 - 0.2 * Math.hypot(x - 0.35, y - 0.3);
      // Redness takes most from green and least from red, which turns the skin tone pink instead
      // of merely darker.
      return [(232 - red * 18) * light, (190 - red * 84) * light, (164 - red * 64) * light];
    });
  skinPhotos.set(intensity, photo);
  return photo;
}
