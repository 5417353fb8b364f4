/*
 * Builds the start page of the medicines in two columns: today's card, the summary, the grouped
 * list and the link for counting in one, the recent doses and the reminders link in the other. The
 * medicines and the snooze steps are read here and handed down. `MedicinesToday` and `RecentDoses`
 * are placed outside the `Loaded` of the list and get no medicines from it, so a failed read of
 * the list doesn't hide them.
 */
import { Bell, ChevronRight, Pill, Plus } from 'lucide-react';
import { Fragment, useDeferredValue } from 'react';
import { Link } from 'react-router';
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageSummary } from '#/ui/page/PageSummary.tsx';
import { useMedicineSettings, useMedicines } from '../client.ts';
import { medicineCrumb } from '../paths.ts';
import { defaultSnoozeSteps, isRunningLow, type Medicine } from '../records.ts';
import rows from '../rows.module.css';
import { useMedicineSheet } from '../useMedicineSheet.ts';
import styles from './list.module.css';
import { MedicineGroups } from './MedicineGroups.tsx';
import { MedicinesToday } from './MedicinesToday.tsx';
import { RecentDoses } from './RecentDoses.tsx';

/** Today's doses, every medicine with its stock, and the past week. */
export function MedicinesPage() {
  const read = useMedicines({ withNew: true });
  // The defaults stand in while the settings load or when they can't be read, so neither the list
  // nor the reminders link has to wait. An empty list of steps is kept, since `??` replaces only
  // null and undefined.
  const steps = useMedicineSettings().data?.snooze_steps ?? defaultSnoozeSteps;
  // The summary and the list both use this deferred value, so the count and the rows change in the
  // same render. `Loaded` gets it in place of `read.data` for the same reason, with the error
  // state and the retry of the original read.
  const medicines = useDeferredValue(read.data);
  const { openForm } = useMedicineSheet();
  return (
    <PageFrame breadcrumbs={[medicineCrumb]}>
      <div className={rows.columns}>
        <div className={rows.column}>
          <MedicinesToday />
          <PageSummary
            summary={summaryOf(medicines ?? [])}
            actions={
              <Button size="sm" onClick={() => openForm()}>
                <Plus size={16} aria-hidden="true" /> Add
              </Button>
            }
          />
          <Loaded
            read={{ data: medicines, isError: read.isError, refetch: read.refetch }}
            loading="Loading your medicines…"
            failed="Could not load your medicines. Try again."
            canRetry
            guess={600}
          >
            {(all) =>
              all.length > 0 ? (
                <MedicineGroups medicines={all} steps={steps} />
              ) : (
                <EmptyState icon={Pill} title="No medicines yet">
                  Add what you take to see each day’s doses and what is running low.
                </EmptyState>
              )
            }
          </Loaded>
          <Link to="/medicine/count" className={styles.countLink}>
            Count what is left <ChevronRight size={16} aria-hidden="true" />
          </Link>
        </div>
        <div className={rows.column}>
          <RecentDoses>
            <RemindersLink steps={steps} />
          </RecentDoses>
        </div>
      </div>
    </PageFrame>
  );
}

/**
 * The page passes an empty list while nothing has loaded, so undefined stands for both loading and
 * no medicines, and no count of zero flashes up. With 5 medicines of which 2 are low, the second
 * part is '2 running low'; with none low it is false instead of '0 running low'.
 */
function summaryOf(medicines: readonly Medicine[]): string | undefined {
  if (medicines.length === 0) return undefined;
  const low = medicines.filter(isRunningLow).length;
  return dotted(plural(medicines.length, 'medicine'), low > 0 && `${low} running low`);
}

/**
 * The dot goes before each step except the first, so three steps get two dots. The closing words
 * bring their own comma.
 */
function RemindersLink({ steps }: { steps: readonly number[] }) {
  return (
    <div className={styles.framed}>
      <Link to="/medicine/reminders" className={rows.pressable}>
        <Bell size={18} strokeWidth={1.75} aria-hidden="true" />
        <span className={rows.words}>
          <span className={rows.name}>Reminders</span>
          <span className={rows.note}>
            {steps.map((minutes, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: steps can repeat, and have no id.
              <Fragment key={index}>
                {index > 0 && ' · '}
                <DurationText minutes={minutes} />
              </Fragment>
            ))}
            , then the last call
          </span>
        </span>
        <ChevronRight size={16} aria-hidden="true" />
      </Link>
    </div>
  );
}
