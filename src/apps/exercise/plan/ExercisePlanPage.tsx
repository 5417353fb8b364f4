import { useState } from 'react';
import { mondayOf, weekdayNames, weekdayOf } from '#/ui/dates/calendar.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useChangePlan, usePlan, usePlanWeek, useReminderAction, useRoutines } from '../client.ts';
import { Actions, ButtonLink, Quiet, Row, Rows } from '../Rows.tsx';
import { type PlanSession, sessionText, type WeekSession } from '../records.ts';
import styles from './ExercisePlanPage.module.css';
import { PlannedSessionStatus } from './PlannedSessionStatus.tsx';
import { PlanSessionForm } from './PlanSessionForm.tsx';
import { PlanWeekStrip } from './PlanWeekStrip.tsx';
import { Reminders } from './Reminders.tsx';
import { sessionFields, withoutSession } from './rules.ts';

export function ExercisePlanPage() {
  const today = useToday();
  const [monday = mondayOf(today), setMonday] = useState<string>();
  const [selected = weekdayOf(today), setSelected] = useState<number>();
  const [wishesFullWeek, setFullWeek] = useState<boolean>();
  const [addingOn, setAddingOn] = useState<number | null>(null);
  const isPhone = useDeviceClass() === 'mobile';
  const isFullWeek = wishesFullWeek ?? !isPhone;

  const plan = usePlan();
  const week = usePlanWeek(monday);
  const routines = useRoutines();
  const changePlan = useChangePlan();
  const reminderAction = useReminderAction();
  const read = {
    data: plan.data && routines.data && week.data,
    isError: plan.isError || routines.isError || week.isError,
    refetch: week.refetch,
  };

  const sessions = plan.data?.sessions ?? [];
  const remove = (session: PlanSession) =>
    changePlan.mutate({
      from: { sessions: sessions.map(sessionFields) },
      to: { sessions: withoutSession(sessions, session).map(sessionFields) },
    });

  const sessionRow = (session: WeekSession, date: string, weekday: number) => (
    <Row
      key={session.uuid}
      title={sessionText(
        session,
        routines.data?.find(({ uuid }) => uuid === session.routine_id)?.name ?? 'Session',
      )}
    >
      <PlannedSessionStatus session={session} day={date} />
      <Button
        variant="ghost"
        size="sm"
        aria-label={`Remove ${session.label || 'session'} from ${weekdayNames[weekday]}`}
        onClick={() => remove({ ...session, weekday })}
      >
        Remove
      </Button>
    </Row>
  );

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
      <SaveFailure stays saving={[changePlan, reminderAction]}>
        Could not save the change.
      </SaveFailure>
      <PlanWeekStrip
        monday={monday}
        selected={isFullWeek ? null : selected}
        onWeek={setMonday}
        onDay={(weekday) => {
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
        {({ days }) => (
          <div className={styles.days}>
            {days.map(
              ({ date, sessions }, weekday) =>
                (isFullWeek || weekday === selected) && (
                  <SectionCard
                    key={date}
                    title={weekdayNames[weekday]}
                    titleId={`plan-${date}`}
                    action={
                      <Button
                        variant="ghost"
                        size="sm"
                        aria-label={`Add session on ${weekdayNames[weekday]}`}
                        onClick={() => setAddingOn(weekday)}
                      >
                        Add
                      </Button>
                    }
                  >
                    {sessions.length === 0 ? (
                      <div className={styles.rest}>
                        <Quiet>Rest day</Quiet>
                      </div>
                    ) : (
                      <Rows>{sessions.map((session) => sessionRow(session, date, weekday))}</Rows>
                    )}
                  </SectionCard>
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
          sessions={sessions.map(sessionFields)}
          routines={routines.data ?? []}
          onClose={() => setAddingOn(null)}
        />
      )}
    </PageFrame>
  );
}
