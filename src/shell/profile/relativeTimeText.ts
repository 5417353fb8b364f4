/**
 * Words the distance between an instant and now in the largest unit that it reaches. The lengths
 * are in seconds and must stay in falling order, because the first match is taken; a month counts
 * as 30 days and a year as 365.
 */
const units = [
  ['year', 31_536_000],
  ['month', 2_592_000],
  ['week', 604_800],
  ['day', 86_400],
  ['hour', 3600],
  ['minute', 60],
] as const;

/** "in 2 days", "yesterday", "just now", in the device's language. */
export function relativeTimeText(instant: string, now = Date.now()): string {
  const seconds = (new Date(instant).getTime() - now) / 1000;
  const [unit, length] = units.find(([, least]) => Math.abs(seconds) >= least) ?? [];
  if (!unit) return 'just now';
  const wording = new Intl.RelativeTimeFormat(undefined, { numeric: 'auto' });
  // The sign tells future from past: 47 hours ahead are 169,200 / 86,400 = 1.96 days, so "in 2
  // days".
  return wording.format(Math.round(seconds / length), unit);
}
