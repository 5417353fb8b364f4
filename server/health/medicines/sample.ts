/*
 * Writes sample medicines with about ten weeks of doses and stock changes. It first adds the
 * medicines with their packs, then goes through the calendar's days and records an answer for the
 * planned times, leaving some out. It uses the same functions as real requests, with times in the
 * past, so that schedules and stock come out by the same rules.
 */
import type { MedicineTime } from '#/apps/health/medicines/records.ts';
import { seededRandom } from '../../sampling.ts';
import type { Health } from '../area.ts';
import { saveIntake } from '../intakes.ts';
import { later, type SampleCalendar } from '../sampleCalendar.ts';
import { editMedicine } from './medicines.ts';
import { plannedTimes } from './schedule.ts';
import { changeStock } from './stock.ts';
import { addAsNeededMedicine, type StoredMedicine, samplePainkiller } from './stored.ts';

/**
 * Needs a number of three digits, such as 401, to fill the last group of the uuid to twelve.
 */
export const sampleMedicineId = (number: number) => `5a3b1e00-0000-4000-8000-000000000${number}`;

export function writeSampleMedicines(health: Health, calendar: SampleCalendar): void {
  const { at, day, isPast } = calendar;
  // The fixed seed gives the same draws on each run. A new draw in between shifts those after it.
  const { between, chance } = seededRandom('medicines');
  // The fields come last, so a medicine can replace the shared start, as the course does.
  const add = (number: number, fields: Parameters<typeof addAsNeededMedicine>[1]) =>
    addAsNeededMedicine(health, {
      uuid: sampleMedicineId(number),
      kind: 'scheduled',
      starts_on: day(69),
      ...fields,
    });
  // At 06:00 the change comes before that day's planned doses, which then count against it.
  const stock = (of: StoredMedicine, kind: 'pack' | 'correction', amount: number, ago: number) =>
    changeStock(health, of, { kind, amount, at: at(ago, '06:00') });

  const magnesium = add(401, {
    name: 'Magnesium',
    strength: '150 mg',
    form: 'capsule',
    color: 0,
    times: [dose('08:00'), dose('20:00')],
  });
  stock(magnesium, 'pack', 120, 69);
  stock(magnesium, 'pack', 120, 14);
  const vitamin = add(402, {
    name: 'Vitamin D',
    strength: '25 µg',
    form: 'softgel',
    color: 3,
    days: { mode: 'weekdays', weekdays: [0, 2, 4] },
    times: [{ ...dose('10:00'), until: '13:00' }],
  });
  stock(vitamin, 'pack', 90, 69);
  // From 4 days ago to 9 days ahead is 14 days. At half a tablet a day, that takes 7 of the 20.
  const course = add(403, {
    name: 'Cetirizine',
    strength: '10 mg',
    form: 'tablet',
    color: 6,
    starts_on: day(4),
    ends_on: day(-9),
    times: [{ ...dose('21:00', 0.5), until: '23:00', critical_at: '22:30' }],
  });
  stock(course, 'pack', 20, 4);
  const runningLow = add(404, {
    name: 'Riboflavin',
    strength: '100 mg',
    form: 'tablet',
    color: 1,
    times: [dose('08:00', 2)],
  });
  // Two tablets a day make the 14 counted yesterday last a week from then.
  stock(stock(runningLow, 'pack', 60, 26), 'correction', 14, 1);
  const iron = add(405, {
    name: 'Iron',
    strength: null,
    form: 'drops',
    color: 7,
    days: { mode: 'interval', every: 2 },
    times: [dose('12:30', 10)],
  });
  // The edit is made as if it were 18 days ago, so the days before keep their doses and those
  // since have none. The loop below needs the returned medicine, because `iron` doesn't know of
  // the pause.
  const paused = editMedicine({ ...health, now: at(18, '09:00') }, iron, { ...iron, paused: true });
  stock(stock(samplePainkiller(health), 'pack', 20, 90), 'pack', 20, 30);

  for (const { date, daysAgo } of calendar.days) {
    for (const medicine of [magnesium, vitamin, course, runningLow, paused]) {
      for (const { time, amount } of plannedTimes(medicine, date)) {
        const taken_at = later(at(daysAgo, time), between(0, 25));
        // Doses that were due in the last hour are still open.
        const isOpen = !isPast(later(at(daysAgo, time), 60));
        // A forgotten dose leaves no record and so shows as missed. Chance plays a part only more
        // than 6 days back, while the 20:00 dose of two days ago is missing on each run.
        const isForgotten = (daysAgo > 6 && chance(0.05)) || (daysAgo === 2 && time === '20:00');
        // A skipped dose is recorded, but without a time at which it was taken.
        const isSkipped =
          (daysAgo > 6 && chance(0.03)) || (daysAgo === 4 && medicine === runningLow);
        if (isOpen || isForgotten) continue;
        const answer = isSkipped
          ? ({ status: 'skipped', taken_at: null } as const)
          : ({ status: 'taken', taken_at } as const);
        saveIntake(health, {
          dose: { medicine_uuid: medicine.uuid, day: date, time, amount, ...answer },
        });
      }
    }
  }
}

const dose = (time: string, amount = 1): MedicineTime => ({
  time,
  amount,
  until: null,
  critical_at: null,
});
