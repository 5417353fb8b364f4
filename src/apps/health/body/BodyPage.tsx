/*
 * Brings together the weight goal, the weight chart and the paged list of measurements, with a
 * dialog for a measurement and one for the goal. The page holds which dialog is open, the list's
 * page and the chart's range; the data comes from the hooks of `client.ts`. Rows of the list
 * report back here: Edit puts the measurement into `form`, Delete goes straight to the mutation.
 * Failures of deleting and abandoning share one message above the goal, while each dialog deals
 * with its own save.
 */
import { useDeferredValue, useMemo, useState } from 'react';
import { useSearchParams } from 'react-router';
import { ProgressChart } from '#/ui/charts/ProgressChart.tsx';
import { addDays, dayTimeToDate } from '#/ui/dates/dates.ts';
import { formatLongDate } from '#/ui/dates/formatLongDate.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { formatNumber } from '#/ui/kit/formatNumber.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { Pager } from '#/ui/page/Pager.tsx';
import { PageSummary } from '#/ui/page/PageSummary.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { appCrumbs } from '../HealthDayFrame.tsx';
import styles from './body.module.css';
import {
  useAbandonGoal,
  useDeleteMeasurement,
  useGoalSent,
  useLatestMeasurement,
  useMeasurements,
  useWeightGoal,
  useWeightSeries,
} from './client.ts';
import { MeasurementForm } from './MeasurementForm.tsx';
import { MeasurementList } from './MeasurementList.tsx';
import type { BodyMeasurement } from './records.ts';
import { WeightGoalCard } from './WeightGoalCard.tsx';
import { WeightGoalForm } from './WeightGoalForm.tsx';

const trail = [appCrumbs.health, { label: 'Body' }];
/**
 * The values are strings for the `Select`; the page turns the chosen one into a number for the
 * chart.
 */
const ranges = ['30', '90', '365'].map((value) => ({ value, label: `${value} days` }));

/** Body measurements, their trend and the weight goal. */
export function BodyPage() {
  const [query, setQuery] = useSearchParams();
  const [range, setRange] = useState('90');
  const [page, setPage] = useState(0);
  // Null means closed, an empty object a new measurement, and an object with a measurement an
  // edit. The `log` parameter, as in the link on the Health home, is read only for the first
  // render, so a later change of the address doesn't open the form.
  const [form, setForm] = useState<{ measurement?: BodyMeasurement } | null>(
    query.has('log') ? {} : null,
  );
  const [isSettingGoal, setSettingGoal] = useState(false);

  const list = useMeasurements(page);
  // Asked for apart from the list, which may be showing an older page and so not contain the
  // latest weight.
  const latestWeight = useLatestMeasurement().data?.page_items[0]?.weight_kg;
  const goal = useWeightGoal();
  const remove = useDeleteMeasurement();
  const abandon = useAbandonGoal(goal.data ?? null);
  // Read in three ways below: null keeps the Abandon button busy, a goal has its target shown
  // while no current goal is there, and undefined leaves the usual invitation to choose one.
  const goalSent = useGoalSent();

  // The only row of the last page has been deleted.
  const lastPage = list.data
    ? Math.max(0, Math.ceil(list.data.total / list.data.page_size) - 1)
    : page;
  // With 21 rows in pages of 10 the last page is 2, counted from 0; after one deletion it is 1,
  // and a reader on page 2 is moved there. An empty list gives 0, not -1, and while the list loads
  // `lastPage` equals `page`, so nothing moves. Setting state during rendering is fine only
  // because the condition is false on the next pass.
  if (page > lastPage) setPage(lastPage);

  // An open form picks up changes made on other devices.
  const edited = form?.measurement;
  // If the row isn't on the loaded page, the copy taken when Edit was pressed stays in use, so the
  // form doesn't turn into one for a new measurement. For a new one both sides are undefined.
  const measurement = list.data?.page_items.find(({ uuid }) => uuid === edited?.uuid) ?? edited;
  // Takes `log` out of the address as well, or a reload would open the form again. Other
  // parameters stay, and the history entry is replaced, so Back doesn't return to the address with
  // `log`.
  const closeForm = () => {
    setForm(null);
    if (query.has('log'))
      setQuery(
        [...query].filter(([name]) => name !== 'log'),
        { replace: true },
      );
  };

  return (
    <PageFrame breadcrumbs={trail}>
      <PageSummary
        summary="Measurements, trends, and a weight goal at your own pace."
        actions={<Button onClick={() => setForm({})}>Log measurement</Button>}
      />
      <SaveFailure stays saving={[remove, abandon]}>
        Could not save the change.
      </SaveFailure>
      <Loaded
        read={goal}
        loading="Loading goal…"
        failed="Could not load your weight goal."
        guess={288}
      >
        {(active) =>
          active ? (
            <WeightGoalCard goal={active}>
              <div className={styles.buttons}>
                <Button variant="ghost" size="sm" onClick={() => setSettingGoal(true)}>
                  Replace goal
                </Button>
                <Button
                  variant="ghost"
                  size="sm"
                  busy={goalSent === null}
                  onClick={() => abandon.mutate()}
                >
                  Abandon goal
                </Button>
              </div>
            </WeightGoalCard>
          ) : (
            <SectionCard title="Your weight goal">
              <Text color="subtle" size="sm">
                {goalSent
                  ? `Toward ${formatNumber(goalSent.target_weight_kg)} kg · Target ${formatLongDate(goalSent.target_date)}`
                  : 'Choose a target weight and date to follow your progress.'}
              </Text>
              <div className={styles.buttons}>
                <Button variant="ghost" size="sm" onClick={() => setSettingGoal(true)}>
                  Set a goal
                </Button>
              </div>
            </SectionCard>
          )
        }
      </Loaded>
      <SectionCard
        title="Weight trend"
        action={
          <div>
            <Select
              aria-label="Chart range"
              size="sm"
              options={ranges}
              value={range}
              onChange={(days) => {
                setRange(days);
                setPage(0);
              }}
            />
          </div>
        }
      >
        <WeightTrend days={Number(range)} />
      </SectionCard>
      <SectionCard title="Measurements" label="Measurements">
        <Loaded read={list} loading="Loading measurements…" failed="Could not load measurements.">
          {(shown) => (
            <MeasurementList
              page={shown}
              onEdit={(measurement) => setForm({ measurement })}
              onDelete={remove.mutate}
            />
          )}
        </Loaded>
      </SectionCard>
      <Pager
        page={page}
        pageSize={list.data?.page_size ?? 0}
        total={list.data?.total ?? 0}
        onChange={setPage}
      />
      {form && (
        <MeasurementForm
          measurement={measurement}
          latestWeight={latestWeight}
          onClose={closeForm}
        />
      )}
      {isSettingGoal && (
        <WeightGoalForm
          latestWeight={latestWeight}
          goal={goal.data ?? null}
          onClose={() => setSettingGoal(false)}
        />
      )}
    </PageFrame>
  );
}

function WeightTrend({ days }: { days: number }) {
  // Counts from midnight, so the argument is the same text on each render of a day. A start taken
  // from the current time would differ every time and ask for a new series.
  const series = useWeightSeries(dayTimeToDate(addDays(useToday(), -days), '00:00').toISOString());
  // A year of points renders in slices, and not again when a form opens.
  const drawn = useDeferredValue(series.data);
  const chart = useMemo(() => {
    const points = drawn?.map(({ measured_at, weight_kg }) => ({
      date: measured_at,
      value: weight_kg,
    }));
    // `map` has made a new array, so reversing in place leaves the query's data as it was. Without
    // data the result is undefined, which `Loaded` gets in place of a chart.
    return points && <ProgressChart label="Weight in kg" points={points.reverse()} />;
  }, [drawn]);
  return (
    <Loaded
      read={{ ...series, data: chart }}
      loading="Loading measurements…"
      failed="Could not load measurements."
      room="weight trend"
    >
      {(shown) => shown}
    </Loaded>
  );
}
