import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import { countText } from '../../figures.ts';
import styles from './steps.module.css';

/** Shows nothing without a count or a usual day. */
export function StepsProgress({ steps, usual }: { steps: number | null; usual: number | null }) {
  if (steps === null || usual === null) return null;
  return (
    <ProgressBar
      className={styles.progress}
      label="Steps toward your usual"
      aria-valuetext={`${countText(steps)} of your usual ${countText(usual)} steps`}
      // Any count reaches a usual day of 0.
      {...(usual > 0 ? { value: steps, max: usual } : { value: 1, max: 1 })}
    />
  );
}
