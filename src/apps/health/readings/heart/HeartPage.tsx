import { memo, useDeferredValue } from 'react';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import section from '../../ChartSection.module.css';
import { FadesWhileOld } from '../../FadesWhileOld.tsx';
import type { HealthDay } from '../../records.ts';
import { ReadingPage } from '../ReadingPage.tsx';
import { HeartDayFigures } from './HeartDayFigures.tsx';
import { HeartHistory } from './HeartHistory.tsx';
import { HeartSection } from './HeartSection.tsx';

export function HeartPage() {
  return <ReadingPage kind="heartRate">{(day) => <HeartDay day={day} />}</ReadingPage>;
}

/** Memoized: a drag across the history changes the address many times before another day has loaded. */
const HeartDay = memo(function HeartDay({ day }: { day: HealthDay }) {
  const wide = useWideScreen();
  // The figures send requests of their own, which need not hold up the chart.
  const figuresDay = useDeferredValue(day);
  return (
    <div className={section.column}>
      <FadesWhileOld date={day.date}>
        <div className={section.mainAndSide}>
          <HeartSection day={day} figures={!wide} />
          {wide && <HeartDayFigures day={figuresDay} />}
        </div>
      </FadesWhileOld>
      <HeartHistory />
    </div>
  );
});
