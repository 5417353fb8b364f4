/*
 * Lists four key figures of a symptom's history: count, usual length, longest length, and a fourth
 * that depends on the view. The whole history ends with the clear days, a single place with its
 * worst reading.
 */
import { capitalised } from '#/ui/kit/texts.ts';
import { SummaryList } from '#/ui/page/SummaryList.tsx';
import type { Symptom } from '../../records.ts';
import styles from './history.module.css';
import { formatEpisodeLength, type SymptomHistory } from './records.ts';

export interface HistoryProps {
  history: SymptomHistory;
  symptom: Symptom;
}

export function HistoryFigures({
  history,
  symptom,
  forPlace,
}: HistoryProps & { forPlace?: boolean }) {
  // The two lengths and `worst` can be null, and are then shown as a dash.
  const { count, usual_minutes, longest_minutes, clear_days, worst } = history.figures;
  return (
    <SummaryList
      className={forPlace ? undefined : styles.figures}
      items={[
        { label: `${capitalised(symptom.episode_word)}s`, value: count },
        { label: 'Usually', value: formatEpisodeLength(usual_minutes, history.short_episodes) },
        { label: 'Longest', value: formatEpisodeLength(longest_minutes, history.short_episodes) },
        forPlace
          ? { label: 'Worst', value: worst ?? '—' }
          : { label: 'Clear', value: `${clear_days} d` },
      ]}
    />
  );
}
