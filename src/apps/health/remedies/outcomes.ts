import type { Remedy, RemedyUse } from './records.ts';

/** The answers on the slider, in order. */
export const remedyOutcomes = ['no', 'partly', 'yes'] as const;

/** From 0 to 1; -1 without an answer, so that such a remedy ranks below all those with one. */
export function helpfulnessScore({ outcomes: { yes, partly, no } }: Remedy): number {
  const answers = yes + partly + no;
  return answers ? (yes + partly / 2) / answers : -1;
}

export const byHelpfulness = (one: Remedy, other: Remedy): number =>
  helpfulnessScore(other) - helpfulnessScore(one) || other.use_count - one.use_count;

const lastTimeTexts = {
  yes: 'Helped last time',
  partly: 'Helped partly last time',
  no: 'Did not help last time',
  unsure: 'Unsure last time',
};

export function remedyOutcomeText({ outcomes, latest_outcome }: Remedy): string {
  const total = outcomes.yes + outcomes.partly + outcomes.no + outcomes.unsure;
  if (total >= 2 && outcomes.yes > total / 2) return 'Works for you';
  return latest_outcome ? lastTimeTexts[latest_outcome] : 'Not rated yet';
}

export const answerTexts = {
  yes: 'Helped',
  partly: 'Helped partly',
  no: 'Did not help',
  unsure: 'Not sure',
};

/** During its episode, a remedy gets an hour to take effect. */
export const isReadyToRate = ({ helped, used_at }: RemedyUse, now: number): boolean =>
  !helped && now - Date.parse(used_at) >= 3_600_000;
