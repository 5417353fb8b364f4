/*
 * Writes a year of made-up headaches and an old knee complaint into a health store. The symptom is
 * saved first, then its remedies, then the episodes with their remedy uses, because each step
 * needs what the one before returns. Older headaches get drawn times, while recent ones come from
 * the shared calendar, so they agree with its nights. The draws come from one seeded generator, so
 * an added or moved draw can change the values after it.
 */
import type { TagGroup } from '#/apps/health/records.ts';
import type { RemedyOutcome } from '#/apps/health/remedies/records.ts';
import { defaultSymptomSettings, detailsAt } from '#/apps/health/symptoms/records.ts';
import { minutesBetween } from '#/ui/dates/dates.ts';
import { seededRandom } from '../../sampling.ts';
import type { Health } from '../area.ts';
import { samplePainkiller } from '../medicines/stored.ts';
import { later, type SampleCalendar, type SampleDay } from '../sampleCalendar.ts';
import { addEpisode } from './episodes.ts';
import { addUse, remedyFor } from './remedies.ts';
import { saveSymptom } from './symptoms.ts';

/** Fixed ids, because tests and screenshots open these records by their address. */
export const sampleId = (number: number) => `5a3b1e00-0000-4000-8000-000000000${number}`;

export function sampleGroup(
  number: number,
  name: string,
  icon: string,
  tags: Record<string, string | null>,
): TagGroup {
  const list = Object.entries(tags).map(([label, icon]) => ({ label, icon }));
  // The number needs three digits, as 511 has, to fill up the last twelve digits of the UUID.
  return { uuid: sampleId(number), name, icon, tags: list };
}

/**
 * 'Short night' has to stay first, because write() skips the first tag when it draws another
 * cause.
 */
const causes = sampleGroup(511, 'Might be from', 'icon:zap', {
  'Short night': 'icon:moon',
  Screen: 'icon:monitor',
  Stress: 'icon:briefcase',
  'Too little water': 'icon:droplet',
  Weather: 'icon:cloud',
});

const feels = sampleGroup(512, 'Feels like', 'icon:target', {
  Pressing: null,
  Throbbing: null,
  'Behind the eyes': null,
});

/** In days ago: headaches before the ten weeks that all areas have records for. */
const olderHeadaches = [78, 91, 104, 122, 131, 150, 171, 186, 213, 240, 262, 295, 318, 344, 361];

export function writeSampleHeadaches(health: Health, { days, at }: SampleCalendar): void {
  const { between, chance, pick } = seededRandom('headaches');
  const headache = saveSymptom(
    health,
    {
      ...defaultSymptomSettings,
      name: 'Headache',
      order: 0,
      archived: false,
      icon: 'icon:brain',
      groups: [causes, feels],
    },
    sampleId(510),
  );
  const tablet = remedyFor(health, headache, { medicine_uuid: samplePainkiller(health).uuid });
  const rest = remedyFor(health, headache, { action: 'Lie down in the dark' });
  const walk = remedyFor(health, headache, { action: 'Walk by the water' });

  // An ache without ended_at is still going on: it gets a fixed id and a note, and its remedies
  // have no outcome yet.
  function write(ache: NonNullable<SampleDay['headache']>, afterShortNight: boolean) {
    const { started_at, ended_at, peak, tablet_at } = ache;
    const minutes = minutesBetween(started_at, ended_at ?? health.now);
    // With a peak of 6 the course is 4, 6, 5, 2, and an open headache lacks the final 2. Over 200
    // minutes the updates fall 3, 59, 115 and 171 minutes after the start, so before the end.
    const course = ended_at ? [peak - 2, peak, peak - 1, 2] : [peak - 2, peak, peak - 1];
    const cause = afterShortNight ? 'Short night' : pick(causes.tags.slice(1)).label;
    const episode = addEpisode(health, {
      uuid: ended_at ? undefined : sampleId(513),
      symptom_uuid: headache.uuid,
      started_at,
      ended_at,
      details: {
        place: null,
        intensity_updates: course.map((intensity, index) => ({
          at: later(started_at, 3 + Math.round(index * 0.28 * minutes)),
          intensity,
        })),
        grouped_labels: [
          { group_uuid: causes.uuid, name: causes.name, labels: [cause] },
          { group_uuid: feels.uuid, name: feels.name, labels: [pick(feels.tags).label] },
        ],
        note: ended_at ? null : 'Packed boxes until one. Woke up with it.',
      },
    });
    // Repeating an answer raises its odds: 'partly' has two of the three places in the call for
    // the second remedy.
    const answer = (...answers: RemedyOutcome[]) => (ended_at ? pick(answers) : null);
    addUse(health, tablet, tablet_at, episode, answer(peak < 8 ? 'yes' : 'partly'));
    // For the older headaches this use is at most 50 + 45 = 95 minutes after the start, within the
    // shortest length of 110.
    if (ended_at && chance(0.5)) {
      const remedy = peak > 5 ? rest : walk;
      addUse(health, remedy, later(tablet_at, 45), episode, answer('partly', 'partly', 'no'));
    }
  }

  // Goes from 361 days ago to 78, so the oldest is written first.
  for (const daysAgo of olderHeadaches.toReversed()) {
    const started_at = later(at(daysAgo, '08:00'), between(0, 540));
    const ended_at = later(started_at, between(110, 380));
    const tablet_at = later(started_at, between(25, 50));
    // No night is known for these days, so a draw decides whether a short one is blamed.
    write({ started_at, ended_at, tablet_at, peak: between(4, 8) }, chance(0.7));
  }
  for (const { headache, night } of days) if (headache) write(headache, night.short);

  const knee = saveSymptom(health, {
    ...defaultSymptomSettings,
    name: 'Sore knee',
    order: 2,
    archived: true,
    icon: 'icon:footprints',
  });
  for (const daysAgo of [236, 229, 221]) {
    // Lasting 10 to 25 hours from 19:10, each of these ends on the next day.
    const started_at = at(daysAgo, '19:10');
    addEpisode(health, {
      symptom_uuid: knee.uuid,
      started_at,
      ended_at: later(started_at, between(600, 1500)),
      details: {
        ...detailsAt(null),
        intensity_updates: [{ at: started_at, intensity: between(3, 5) }],
        note: 'After running in the old shoes.',
      },
    });
  }
}
