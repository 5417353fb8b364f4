/*
 * Shows the current day's scheduled doses as a home widget, together with a way to log as-needed
 * medicines or, when there are none, a link to add a medicine. The reads of the day, the medicines
 * and the settings meet here, and `doseStates` turns the doses into entries with a state for the
 * present moment. Due and overdue entries are listed in full, while the others fill the room that
 * is left. The keys of that list pass through `useAtRest`, and the rows are then looked up again
 * by key, so a row's place and its content come from different sources. Ticking a row goes to
 * `useDoseTurns`.
 */
import { useState } from 'react';
import type { AppEntry } from '#/ui/app/app.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { bringIntoView } from '#/ui/kit/whenDrawn.ts';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useAtRest } from '#/ui/page/rest.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetFieldLink } from '#/ui/widgets/WidgetLink.tsx';
import { useWidgetRows } from '#/ui/widgets/widgetContext.ts';
import { HealthToastProvider } from '../../HealthToastProvider.tsx';
import { useMedicineDay, useMedicineSettings, useMedicines } from '../client.ts';
import { MedicineSheet } from '../lazyScreens.ts';
import { defaultSnoozeSteps } from '../records.ts';
import { PhoneReminderWarning } from '../reminders/PhoneReminderWarning.tsx';
import rows from '../rows.module.css';
import { AsNeededRows } from './AsNeededRows.tsx';
import { CompactDoseRow } from './DoseRow.tsx';
import { byTime, type DoseStateEntry, doseStates } from './doseStates.ts';
import styles from './doses.module.css';
import { useDoseTurns } from './useDoseTurns.ts';

/** Home is outside Health's layout, so the widget needs a toast provider of its own. */
export function ScheduledDosesContent({ app }: { app: AppEntry }) {
  return (
    <HealthToastProvider>
      <ScheduledDosesWidget app={app} />
    </HealthToastProvider>
  );
}

function ScheduledDosesWidget({ app }: { app: AppEntry }) {
  const room = useWidgetRows(3);
  const now = useNow();
  const day = useMedicineDay(toIsoDate(now));
  const medicines = useMedicines();
  const settings = useMedicineSettings();
  const turnDose = useDoseTurns();
  const [isOpen, setOpen] = useState(false);

  // The default steps stand in until the settings are read, so that a deadline can be worked out
  // on the first render.
  const steps = settings.data?.snooze_steps ?? defaultSnoozeSteps;
  const entries = doseStates(byTime(day.data?.doses ?? []), now, steps);
  const urgent = entries.filter(isUrgent);
  const others = entries.filter((entry) => !isUrgent(entry));
  // With room for 3 rows and 2 urgent doses, one other dose is added. With 4 urgent doses all 4
  // stay and no other is added. Without `Math.max` the slice would then end at -1, which drops
  // just the last of the others instead of all of them.
  const listed = [...urgent, ...others.slice(0, Math.max(0, room - urgent.length))];
  const { atRest: places, area } = useAtRest(listed.map(({ key }) => key));
  // Searches all entries, not just the listed ones, so a key that `places` still holds is found
  // after its dose has left the list. A key without an entry becomes an empty array, which
  // `flatMap` drops.
  const shown = places.flatMap((place) => entries.find(({ key }) => key === place) ?? []);
  // Stays undefined until the medicines are read. An empty result also leads to the link for
  // adding a medicine, so a user whose as-needed medicines are all paused sees that link.
  const asNeeded = medicines.data?.filter(({ kind, paused }) => kind === 'as_needed' && !paused);
  const reads = [day, medicines, settings];
  return (
    <WidgetCard
      app={app}
      loading={reads.some(({ isPending }) => isPending)}
      failed={reads.some(({ isLoadingError }) => isLoadingError)}
      actions={
        asNeeded?.length ? (
          <>
            <Button
              variant="link"
              size="sm"
              aria-expanded={isOpen}
              onClick={() => setOpen(!isOpen)}
            >
              Took something
            </Button>
            {isOpen && (
              <AsNeededRows
                ref={bringIntoView}
                label="As-needed medicines"
                medicines={asNeeded}
                logged={day.data?.as_needed}
              />
            )}
          </>
        ) : (
          <WidgetFieldLink page={MedicineSheet} to="/medicine?medicine=new">
            Add medicine
          </WidgetFieldLink>
        )
      }
    >
      {reads.some(({ isRefetchError }) => isRefetchError) && (
        <ReadFailure>Could not load {app.label}.</ReadFailure>
      )}
      <PhoneReminderWarning compact />
      {shown.length === 0 ? (
        <p className={rows.line}>No scheduled doses.</p>
      ) : (
        <ul ref={area} className={styles.widgetDoses}>
          {shown.map((entry) => (
            <CompactDoseRow
              key={entry.key}
              dose={entry.dose}
              onTurn={turnDose}
              now={now}
              urgent={isUrgent(entry)}
            />
          ))}
        </ul>
      )}
    </WidgetCard>
  );
}

/**
 * Splits the entries into two groups without overlap and also sets each row's `urgent` mark, so
 * the order and the look of the rows agree.
 */
const isUrgent = ({ state }: DoseStateEntry) => state === 'due' || state === 'overdue';
