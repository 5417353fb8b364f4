/*
 * Labels a stage, with an optional date. A stage without a label shows its raw text, and an empty
 * one counts as looking.
 */
import { type ThingStage, thingStageLabels } from '../records.ts';
import styles from './StageMark.module.css';

export function StageMark({ stage, since }: { stage: ThingStage; since?: string | undefined }) {
  return (
    <span className={styles.mark} data-stage={stage}>
      {thingStageLabels[stage] ?? (stage || thingStageLabels.looking)} {since}
    </span>
  );
}
