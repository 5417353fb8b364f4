/*
 * Defines which JSON counts as a chart and turns a failure into one short message that says what
 * to change. Parsing goes from text to JSON to the schema, which first checks each member and then
 * the rules between members. The chart type is inferred from the schema, so both change together.
 */
import * as z from 'zod/mini';

export type ChartSpec = z.infer<typeof chartSpecSchema>;

/** Parses the text of a chart block. Returns the chart, or what is wrong with it. */
export function parseChartSpec(source: string): { spec: ChartSpec } | { error: string } {
  let json: unknown;
  try {
    json = JSON.parse(source);
  } catch {
    return { error: 'Chart JSON is incomplete or invalid.' };
  }
  const checked = chartSpecSchema.safeParse(json);
  if (checked.success) return { spec: checked.data };
  // Only the first issue is reported, with its path in front: a text among the numbers gives
  // "series.0.values.1: Use a number or null." An issue with the whole value has an empty path and
  // is reported under "chart".
  const [failure] = checked.error.issues;
  return { error: `${failure?.path.join('.') || 'chart'}: ${failure?.message}` };
}

const mostLabels = 60;
const mostSeries = 4;

const text = z.string('Use a text.');

/**
 * The same message serves a value that isn't a list, an empty list and one that is too long.
 */
const listOf = <Item extends z.ZodMiniType>(item: Item, most: number, what: string) => {
  const rule = `Use a list of 1 to ${most} ${what}.`;
  return z.array(item, rule).check(z.minLength(1, rule), z.maxLength(most, rule));
};

/** An object with exactly these members. */
const exactly = <Shape extends z.core.$ZodShape>(shape: Shape) =>
  z.strictObject(shape, {
    error: (issue) =>
      issue.code === 'unrecognized_keys'
        ? `Remove the unknown member "${issue.keys[0]}".`
        : 'Use an object.',
  });

const numberOrGap = z.nullable(z.number('Use a number or null.'));
/**
 * Zero-based, so 60 labels allow 0 to 59. Whether the position exists in this chart is checked
 * below, once the labels are known.
 */
const position = z
  .int('Use a whole number.')
  .check(
    z.minimum(0, 'Use 0 or more.'),
    z.maximum(mostLabels - 1, `Use ${mostLabels - 1} or less.`),
  );

export const chartSpecSchema = exactly({
  type: z.enum(['bar', 'line'], 'Use "bar" or "line".'),
  title: z.optional(text),
  unit: z.optional(text),
  labels: listOf(text, mostLabels, 'texts'),
  series: listOf(
    exactly({ name: z.optional(text), values: listOf(numberOrGap, mostLabels, 'values') }),
    mostSeries,
    'series',
  ),
  marked: z.optional(
    z
      .array(position, 'Use a list of positions.')
      .check(z.maxLength(mostLabels, `Mark at most ${mostLabels} positions.`)),
  ),
  marked_label: z.optional(text),
}).check(({ value: { labels, series, marked = [] }, issues }) => {
  // The path is built like that of the schema's own issues, so the message can name a place such
  // as "series.1.values".
  const fail = (message: string, ...path: (string | number)[]) =>
    issues.push({ code: 'custom', input: undefined, message, path });
  for (const [index, { values }] of series.entries()) {
    if (values.length !== labels.length) {
      fail('Use one value per label (null for missing data).', 'series', index, 'values');
    }
  }
  // Comes before the test for duplicates, so that `[3, 3]` on three labels is reported as out of
  // range.
  if (marked.some((index) => index >= labels.length)) {
    fail('Marked positions must be zero-based label indexes.', 'marked');
  }
  if (new Set(marked).size < marked.length) fail('Marked positions must be unique.', 'marked');
});

/**
 * The type covers only the shape; a test parses the text to check the other rules too.
 */
const exampleSpec: ChartSpec = {
  type: 'line',
  title: 'Water this week',
  unit: 'ml',
  labels: ['Mon', 'Tue', 'Wed'],
  series: [{ name: 'Water', values: [1500, null, 1800] }],
};

/** The initial text of a new chart. */
export const chartExample = JSON.stringify(exampleSpec, null, 2);
