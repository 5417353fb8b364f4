import { useState } from 'react';
import { Navigate, useNavigate, useSearchParams } from 'react-router';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { dayOfParam } from '#/ui/frame/dateParam.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import styles from '../feelings.module.css';
import { feelingsDayPath, feelingsTrail } from '../paths.ts';
import { type FeelingDay, type FeelingsSetup, pictureOf, throughDayLevels } from '../records.ts';
import { useDayAndSetup } from '../useDayAndSetup.ts';
import { DrawStep } from './DrawStep.tsx';

export function DrawDayPage() {
  const now = useNow();
  const [search] = useSearchParams();
  const date = dayOfParam(search.get('date'), toIsoDate(now));
  const read = useDayAndSetup(date);
  return (
    <PageFrame narrow breadcrumbs={[...feelingsTrail(date), { label: 'Draw the day' }]}>
      <Loaded read={read} loading="Loading the day…" failed="Could not load this day." canRetry>
        {({ day, setup }) =>
          day.open ? (
            <DrawDaySteps key={date} day={day} setup={setup} now={now} />
          ) : (
            <p className={styles.quiet}>Only today and yesterday can still be drawn.</p>
          )
        }
      </Loaded>
    </PageFrame>
  );
}

function DrawDaySteps({ day, setup, now }: { day: FeelingDay; setup: FeelingsSetup; now: number }) {
  const navigate = useNavigate();
  const [step, setStep] = useState(1);
  const levels = throughDayLevels(setup.levels);
  const level = levels[step - 1];
  const picture = level && pictureOf(day, level.uuid);
  if (!picture) return <Navigate to={feelingsDayPath(day.date)} replace />;
  const close = () => navigate(feelingsDayPath(day.date), { replace: true });
  return (
    <DrawStep
      key={level.uuid}
      day={day}
      picture={picture}
      now={now}
      progress={{ step, total: levels.length }}
      onNext={step === levels.length ? close : () => setStep(step + 1)}
      onClose={close}
    />
  );
}
