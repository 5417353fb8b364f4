/*
 * Answers two kinds of drafted questions about health: the figures of a period, and the episodes
 * of one symptom. Both replies take their period from the message with a pattern and hand it to
 * readTrends, and both stop if it returns nothing, because it has told the user by then. The
 * report joins the lines of three builders, which leave out whatever has no data, so no lines at
 * all means an empty period. The episode list becomes a Markdown table.
 */
import type { HealthTrends, TrendDay, TrendEpisode } from '#/apps/health/trends/records.ts';
import { formatDayLabel, formatMinutes, minutesBetween, monthNames } from '#/ui/dates/dates.ts';
import { plural } from '#/ui/kit/plural.ts';
import { dayIn } from '../../days.ts';
import { healthTrends } from '../../health/index.ts';
import { type Asked, call, type Script, say, think } from '../script.ts';

const reportAsked = /\breport on my health from (\d\d? \w+ \d{4}) to (\d\d? \w+ \d{4})/i;
const symptomAsked = /\(([\da-f-]{36})\), from (\d{4}-\d\d-\d\d) to (\d{4}-\d\d-\d\d)/;

/** Replies to the draft from Trends with the figures of its period. */
const report: Script = {
  fits: ({ text }) => reportAsked.test(text),
  *reply(asked) {
    const [, from = '', to = ''] = reportAsked.exec(asked.text) ?? [];
    yield think('I can count and take averages. What they mean is for a person to say.');
    // This draft spells its dates in words, so they are converted first. The symptom draft has
    // them as YYYY-MM-DD already.
    const trends = yield* readTrends(asked, dayOfWords(from), dayOfWords(to));
    if (!trends) return;
    const lines = [...averageLines(trends.days), ...symptomLines(trends), ...doseLines(trends)];
    yield say(
      lines.length > 0
        ? `From ${from} to ${to}:\n\n${lines.join('\n')}`
        : 'Health holds nothing for those days.',
    );
  },
};

/** Replies to the drafts from a symptom's history with its episodes. */
const episodeList: Script = {
  fits: ({ text }) => symptomAsked.test(text),
  *reply(asked) {
    const [, symptom = '', from = '', to = ''] = symptomAsked.exec(asked.text) ?? [];
    yield think('I cannot look at drawings. When each one began and how long it took I can list.');
    const trends = yield* readTrends(asked, from, to);
    if (!trends) return;
    // The start is shown as a day in the zone of the server's settings. An episode without an end
    // has no duration yet.
    const rows = episodesOf(trends, symptom).map(({ started_at, ended_at, grouped_labels }) => [
      formatDayLabel(dayIn(started_at, asked.services.zone)),
      ended_at ? formatMinutes(minutesBetween(started_at, ended_at)) : 'Still going',
      grouped_labels.flatMap(({ labels }) => labels).join(', '),
    ]);
    // A pipe inside a label would start a new cell, so it is escaped.
    const table = [['Began', 'Lasted', 'Noted'], ['---', '---', '---'], ...rows]
      .map((cells) => `| ${cells.map((cell) => cell.replaceAll('|', '\\|')).join(' | ')} |`)
      .join('\n');
    yield say(rows.length > 0 ? table : 'Health holds none for those days.');
  },
};

export const healthScripts = [report, episodeList];

/** Replies with an error itself if the days can't be read. */
function* readTrends({ services, owner }: Asked, from: string, to: string) {
  // The value is set inside the callback, which TypeScript doesn't follow. The cast keeps it from
  // treating the variable as undefined for good.
  let trends = undefined as HealthTrends | undefined;
  yield call('read_health_trends', { from, to }, () => {
    trends = healthTrends(services, owner, from, to);
    return { output: { days: trends.days.length } };
  });
  if (!trends) yield say('I could not read those days.');
  return trends;
}

/** Converts "8 February 2026" to a day. Invalid text is rejected later, where the days are read. */
function dayOfWords(words: string): string {
  const [day = '', name = '', year] = words.split(' ');
  // indexOf counts from 0, hence the + 1: "8 February 2026" gives "2026-02-08". An unknown month
  // name gives -1 + 1 = 0, so month "00".
  const month = String(monthNames.map(String).indexOf(name) + 1);
  return `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`;
}

function averageLines(days: TrendDay[]): string[] {
  const line = (
    name: string,
    read: (day: TrendDay) => number | null | undefined,
    text: (average: number) => string,
  ) => {
    // Days without a value are dropped, not counted as 0: steps of 4000, null and 6000 average
    // 5000. A real 0 does count.
    const values = days.flatMap((day) => read(day) ?? []);
    const average = Math.round(values.reduce((sum, value) => sum + value, 0) / values.length);
    // Without values the average is 0 / 0, which is NaN, so this check must come before the text
    // is used.
    return values.length > 0 ? `- **${name}**: ${text(average)} on average.` : [];
  };
  const counted = (unit: string) => (count: number) => `${count.toLocaleString('en')} ${unit}`;
  return [
    line('Sleep', (day) => day.sleep?.asleep_minutes, formatMinutes),
    line('Heart rate', (day) => day.heart_rate_avg, counted('bpm')),
    line('Steps', (day) => day.steps, counted('a day')),
    line('Water', (day) => day.water_ml, counted('ml a day')),
  ].flat();
}

const symptomLines = (trends: HealthTrends): string[] =>
  trends.symptoms.flatMap(({ uuid, name }) => {
    const { length } = episodesOf(trends, uuid);
    return length > 0 ? `- **${name}**: ${plural(length, 'episode')}.` : [];
  });

const doseLines = ({ medicines, days }: HealthTrends): string[] =>
  medicines.flatMap(({ uuid, name }) => {
    // Each day has its own entry for a medicine, so the period's figures are sums over the days: 1
    // of 2 and 2 of 2 make 3 of 4.
    const doses = days.flatMap((day) => day.medicines).filter((one) => one.medicine_uuid === uuid);
    const total = (kind: 'taken' | 'planned') => doses.reduce((sum, one) => sum + one[kind], 0);
    // A medicine with nothing planned in the period gets no line, even if some was taken.
    if (total('planned') === 0) return [];
    return `- **${name}**: ${total('taken')} of ${plural(total('planned'), 'dose')} taken.`;
  });

/** Each episode once, even though it is listed on every day that it touches. */
function episodesOf({ days }: HealthTrends, symptom: string): TrendEpisode[] {
  const all = days.flatMap((day) => day.episodes).filter((one) => one.symptom_uuid === symptom);
  // The Map is keyed by uuid, so an episode that touches three days is kept once, at the place
  // where it first appeared.
  return [...new Map(all.map((episode) => [episode.uuid, episode])).values()];
}
