/*
 * Builds the medicines that the client sees from the stored ones, and edits and removes them.
 * Reading joins a stored medicine with its supply, its recorded doses and its recent history,
 * while an edit puts the old schedule aside so that past days keep their plan. The reminder
 * settings are kept here too, apart from the medicines.
 */
import type {
  Medicine,
  MedicineFields,
  MedicineSettings,
  MedicineWithHistory,
} from '#/apps/health/medicines/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { daysFromTo } from '../../days.ts';
import type { Health } from '../area.ts';
import { forgetDosesOf } from '../intakes.ts';
import { todayOf } from '../refusals.ts';
import { dosesOn, medicinesByName, type Recorded, recordedDoses, unitOf } from './doses.ts';
import { earlierSchedules } from './schedule.ts';
import { amountOf, forgetStockOf, stockChangesOf, supplyOf } from './stock.ts';
import { type StoredMedicine, storedMedicines } from './stored.ts';

export function listMedicines(health: Health): Medicine[] {
  // One index serves the whole list. Without it, `medicineOf` would build one for each medicine.
  const recorded = recordedDoses(health);
  return medicinesByName(health).map((medicine) => medicineOf(health, medicine, recorded));
}

export function medicineOf(
  health: Health,
  medicine: StoredMedicine,
  recorded: Recorded = recordedDoses(health),
): Medicine {
  // The earlier schedules serve to plan past days and stay out of the answer.
  const { earlier: _earlier, ...fields } = medicine;
  // Today and the six days before it, including doses without a time.
  const week = lastDays(health, 7).flatMap((day) => recorded.on(medicine, day));
  return {
    ...fields,
    ...supplyOf(health, medicine, recorded),
    unit: unitOf[medicine.form],
    weekly_taken: amountOf(week.filter(({ status }) => status === 'taken')),
  };
}

export function medicineWithHistory(health: Health, medicine: StoredMedicine): MedicineWithHistory {
  const recorded = recordedDoses(health);
  const today = todayOf(health);
  // An unanswered dose counts as missed once its day is over. Today's stay pending, even if their
  // time has passed.
  return {
    ...medicineOf(health, medicine, recorded),
    history: lastDays(health, 14).map((day) => ({
      day,
      doses: dosesOn(medicine, day, recorded).map((dose) =>
        dose.status === 'pending' && day < today ? { ...dose, status: 'missed' } : dose,
      ),
    })),
    stock_changes: stockChangesOf(health, medicine)
      .map(({ kind, amount, at }) => ({ kind, amount, at }))
      .reverse(),
  };
}

function lastDays(health: Health, count: number): string[] {
  const today = todayOf(health);
  // Both ends count: on 9 March, a count of 7 starts on 3 March.
  return daysFromTo(addDays(today, 1 - count), today);
}

export function editMedicine(health: Health, medicine: StoredMedicine, fields: MedicineFields) {
  // This needs the medicine as it was before the save, whose schedule is about to be replaced.
  const earlier = earlierSchedules(medicine, fields, todayOf(health));
  return storedMedicines(health).save(medicine.uuid, { ...medicine, ...fields, earlier });
}

/**
 * The medicine goes last, so if a step before it throws, it is still there to be removed again.
 */
export function removeMedicine(health: Health, medicine: StoredMedicine): void {
  forgetDosesOf(health, medicine.uuid);
  forgetStockOf(health, medicine);
  storedMedicines(health).remove(medicine.uuid);
}

const storedSettings = ({ store, userId }: Health) =>
  store.records<MedicineSettings>('health-medicine-settings', userId);

/**
 * These defaults apply until the user saves settings, and reading doesn't store them.
 */
export const reminderSettingsOf = (health: Health): MedicineSettings =>
  storedSettings(health).get('settings') ?? {
    snooze_steps: [10, 20, 40],
    alarm_sentence: 'Please take your medicine now.',
    low_stock_time: '09:00',
    show_names: true,
  };

export const saveReminderSettings = (health: Health, settings: MedicineSettings) =>
  storedSettings(health).save('settings', settings);
