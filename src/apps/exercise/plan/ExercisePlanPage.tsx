/*
 * Shows one week of the exercise plan as day cards, with the reminders below. The chosen Monday
 * selects the week that is read, while the plan is read separately, because additions and removals
 * start from the plan's own sessions. The cards report the weekday to add to or the session to
 * remove: a removal is sent from here, an addition by the form. The saves for removals and for
 * reminder actions are created here, so that one message on the page covers both.
 */
import { useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { mondayOf, weekdayOf } from '#/ui/dates/calendar.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useReminderAction, useRoutines } from '../client.ts';
import { Actions, ButtonLink, Quiet } from '../Rows.tsx';
import { useChangePlan, usePlan, usePlanWeek } from './client.ts';
import styles from './ExercisePlanPage.module.css';
import { PlannedDay } from './PlannedDay.tsx';
import { PlanSessionForm } from './PlanSessionForm.tsx';
import { PlanWeekStrip } from './PlanWeekStrip.tsx';
import { Reminders } from './Reminders.tsx';
import { sessionFields, withoutSession } from './rules.ts';

export function ExercisePlanPage() {
  const today = useToday();
  // Undefined until a week is chosen. Up to then the Monday is worked out from `today` on each
  // render, so the page moves on with the date.
  const [monday = mondayOf(today), setMonday] = useState<string>();
  // An index from 0 for Monday; it follows `today` in the same way until a day is chosen.
  const [selected = weekdayOf(today), setSelected] = useState<number>();
  // Three states: undefined leaves the choice to the device, one day on a phone and the full week
  // elsewhere. An explicit false has to survive, hence `??` and not `||` below.
  const [wishesFullWeek, setFullWeek] = useState<boolean>();
  // Null means that no form is open. 0 is Monday, so this must be compared with null and not
  // tested for truth.
  const [addingOn, setAddingOn] = useState<number | null>(null);
  const isPhone = useDeviceClass() === 'mobile';
  const isFullWeek = wishesFullWeek ?? !isPhone;

  const plan = usePlan();
  const week = usePlanWeek(monday);
  const routines = useRoutines();
  // Reduced to the fields that are sent, with times cut to hours and minutes, so that they can be
  // compared with a session of the week. Empty while the plan is still loading.
  const sessions = (plan.data?.sessions ?? []).map(sessionFields);
  const removing = useChangePlan();
  const reminderAction = useReminderAction();
  // There is no data until plan, week and routines are all there. The days, with their remove
  // buttons, thus don't appear while `sessions` is empty only because the plan hasn't arrived.
  const read = {
    data: plan.data && week.data && routines.data && { ...week.data, routines: routines.data },
    isError: plan.isError || routines.isError || week.isError,
    refetch: week.refetch,
  };

  return (
    <PageFrame>
      <PageHeader
        title="Plan"
        summary="A weekly rhythm for your training and reminders."
        actions={
          <ButtonLink variant="ghost" to="/exercise/routines">
            Manage routines
          </ButtonLink>
        }
      />
      <SaveFailure stays saving={[removing, reminderAction]}>
        Could not save the change.
      </SaveFailure>
      <PlanWeekStrip
        monday={monday}
        selected={isFullWeek ? null : selected}
        onWeek={setMonday}
        onDay={(weekday) => {
          // The strip's choice matters only when one day is shown, so picking a day also leaves
          // the full week.
          setSelected(weekday);
          setFullWeek(false);
        }}
      />
      <Actions apart>
        <Quiet>
          {week.data?.completed ?? 0} / {plural(week.data?.planned ?? 0, 'session')} completed
        </Quiet>
        <Button variant="ghost" size="sm" onClick={() => setFullWeek(!isFullWeek)}>
          {isFullWeek ? 'Show selected day' : 'Show full week'}
        </Button>
      </Actions>
      <Loaded read={read} loading="Loading plan…" failed="Could not load your weekly plan.">
        {({ routines, days }) => (
          <div className={styles.days}>
            {days.map(
              (day, weekday) =>
                (isFullWeek || weekday === selected) && (
                  <PlannedDay
                    key={day.date}
                    day={day}
                    weekday={weekday}
                    routines={routines}
                    onAdd={() => setAddingOn(weekday)}
                    onRemove={(session) => {
                      // A session of the week has no weekday of its own: the index of its day
                      // supplies it.
                      const removed = sessionFields({ ...session, weekday });
                      // Drops one match at most, so of two equal sessions the other one stays.
                      const others = withoutSession(sessions, removed);
                      // The week may be newer than the plan, and have one that was added on another device.
                      const before = [...others, removed];
                      // The two lists must differ by just this session. With a plan of A and B and
                      // a week that also has C, removing C sends A, B, C as `from` and A, B as
                      // `to`.
                      removing.mutate({ from: { sessions: before }, to: { sessions: others } });
                    }}
                  />
                ),
            )}
          </div>
        )}
      </Loaded>
      <Reminders action={reminderAction} />
      {addingOn !== null && (
        <PlanSessionForm
          key={addingOn}
          weekday={addingOn}
          sessions={sessions}
          routines={routines.data?.filter(({ uuid }) => !isUnsaved(uuid)) ?? []}
          onClose={() => setAddingOn(null)}
        />
      )}
    </PageFrame>
  );
}
