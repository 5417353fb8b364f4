import { useWideScreen } from '#/ui/kit/useWidth.ts';
import section from '../../ChartSection.module.css';
import { ReadingPage } from '../ReadingPage.tsx';
import { HeartDayFigures } from './HeartDayFigures.tsx';
import { HeartHistory } from './HeartHistory.tsx';
import { HeartSection } from './HeartSection.tsx';

export function HeartPage() {
  const wide = useWideScreen();
  return (
    <ReadingPage kind="heartRate">
      {(day) => (
        <div className={section.column}>
          <div className={section.mainAndSide}>
            <HeartSection key={day.date} day={day} figures={!wide} />
            {wide && <HeartDayFigures day={day} />}
          </div>
          <HeartHistory />
        </div>
      )}
    </ReadingPage>
  );
}
