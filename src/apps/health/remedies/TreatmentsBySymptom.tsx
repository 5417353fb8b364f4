/*
 * Splits a day's treatments into one section for each symptom and leaves the rows to
 * TreatmentItems.
 */
import type { TreatmentPlanItem } from './records.ts';
import { TreatmentItems } from './TreatmentItems.tsx';
import styles from './TreatmentsBySymptom.module.css';

/** The day's treatments for all flares, grouped by symptom. */
export function TreatmentsBySymptom({ items }: { items: readonly TreatmentPlanItem[] }) {
  // An item stays if it is the first with its symptom. For symptoms A, B, A the sections are A,
  // with two items, and B, in that order.
  const firstOfEach = items.filter(
    (item) => item === items.find(({ symptom_uuid }) => symptom_uuid === item.symptom_uuid),
  );
  return firstOfEach.map(({ symptom_uuid, symptom_name, episode_word }) => {
    // Holds at least the item that opened the section, so the Math.max below has a number to work
    // on.
    const own = items.filter((item) => item.symptom_uuid === symptom_uuid);
    const heading = `For the ${episode_word}`;
    return (
      <section key={symptom_uuid} aria-label={`${heading} · ${symptom_name}`}>
        <header className={styles.header}>
          <h3 className={styles.heading}>{heading}</h3>
          <p>
            {symptom_name} · day {Math.max(...own.map((item) => item.flare_day))}
          </p>
        </header>
        <TreatmentItems items={own} />
      </section>
    );
  });
}
