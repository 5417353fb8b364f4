/*
 * Shows how far a weight goal has come: latest and target weight, a progress bar, what remains,
 * and the required pace beside the observed one. The figures arrive ready in the goal; here they
 * are only rounded and formatted. The Health home shows the card as it is, while Body's page adds
 * its buttons as children.
 */
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { formatLongDate } from '#/ui/dates/formatLongDate.ts';
import { formatNumber } from '#/ui/kit/formatNumber.ts';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import list from '#/ui/page/sectionList.module.css';
import styles from './body.module.css';
import type { WeightGoal } from './records.ts';

/**
 * Shared with the Health home's card for when there is no goal, so both link alike.
 */
export const bodyLink = (
  <Link to="/health/body" className={list.sectionAction}>
    Body
  </Link>
);

interface WeightGoalCardProps {
  goal: WeightGoal;
  title?: string;
  /** Buttons for the goal. */
  children?: ReactNode;
}

/**
 * The bar gets the exact percentage and the text a whole one: 41.6 reads "42% complete". The
 * remaining weight loses its sign, so -4.5 reads "4.5 kg remaining", while the change so far keeps
 * it.
 */
export function WeightGoalCard({ goal, title = 'Weight goal', children }: WeightGoalCardProps) {
  return (
    <SectionCard title={title} label={title} action={bodyLink}>
      <p className={styles.weight}>
        {formatNumber(goal.latest_weight_kg)} kg{' '}
        <small>toward {formatNumber(goal.target_weight_kg)} kg</small>
      </p>
      <ProgressBar label="Weight goal progress" value={goal.percent} max={100} />
      <Text size="sm" weight="medium">
        {formatNumber(Math.round(goal.percent))}% complete ·{' '}
        {formatNumber(Math.abs(goal.remaining_kg))} kg remaining
      </Text>
      <div className={styles.lines}>
        <span>
          Change so far: {formatNumber(goal.change_kg)} kg · Target{' '}
          {formatLongDate(goal.target_date)}
        </span>
        <span>Required pace: {formatNumber(goal.required_kg_per_week)} kg/week</span>
        <span>
          {goal.observed_kg_per_week === null
            ? 'Log at least two measurements to see your observed pace.'
            : `Observed pace: ${formatNumber(goal.observed_kg_per_week)} kg/week`}
        </span>
      </div>
      {children}
    </SectionCard>
  );
}
