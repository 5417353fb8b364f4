/*
 * Checks the chart parser and the scale functions without rendering anything. Most cases change
 * one valid chart and look at the single message that comes back, which also fixes the order in
 * which mistakes are reported.
 */
import { expect, test } from 'vitest';
import { chartNumber, chartRange, namedPositions } from './chartScale.ts';
import { chartExample, parseChartSpec } from './chartSpec.ts';

/**
 * Valid as it stands, with a null as a gap; the cases below spread it and override members.
 */
const chart = { type: 'bar', labels: ['a', 'b', 'c'], series: [{ values: [1, null, 3] }] };

// Some specs hold two mistakes on purpose: a wrong type beside an unknown member must be reported
// as the type, and a wrong series length before a marked position out of range.
test.each([
  ['chart: ', 3],
  ['chart: ', { ...chart, colour: 'red' }],
  ['type: ', { ...chart, type: 'pie', colour: 'red' }],
  ['labels: ', { ...chart, labels: [] }],
  ['labels: ', { ...chart, labels: Array(61).fill('a') }],
  ['series: ', { ...chart, series: Array(5).fill(chart.series[0]) }],
  ['series.0: ', { ...chart, series: [{ values: [1, 2, 3], colour: 'red' }], marked_label: 4 }],
  ['series.0.values.1: ', { ...chart, series: [{ values: [1, '2', 3] }] }],
  ['marked.0: ', { ...chart, marked: [60] }],
  ['marked.1: ', { ...chart, series: [{ values: [1] }], marked: [1, 0.5] }],
  [
    'series.1.values: Use one value per label (null for missing data).',
    { ...chart, series: [...chart.series, { values: [1, 2] }], marked: [3] },
  ],
  ['marked: Marked positions must be zero-based label indexes.', { ...chart, marked: [3, 3] }],
  ['marked: Marked positions must be unique.', { ...chart, marked: [1, 1] }],
])('the first error is reported: %s', (error, spec) => {
  expect(parseChartSpec(JSON.stringify(spec))).toEqual({
    error: expect.stringContaining(error),
  });
});

test('a chart is parsed, and the text of a new one is valid', () => {
  expect(parseChartSpec(JSON.stringify(chart))).toEqual({ spec: chart });
  expect(parseChartSpec(chartExample)).toHaveProperty('spec.title', 'Water this week');
  expect(parseChartSpec('{ "type": "bar", ')).toEqual({
    error: 'Chart JSON is incomplete or invalid.',
  });
});

// Without a value other than 0, the range falls back to 1 and 0, which keeps `depthOf` from
// dividing by zero.
test.each([
  [[1500, null, 1800], { top: 1800, bottom: 0 }],
  [[-3, -7], { top: 0, bottom: -7 }],
  [[0, null], { top: 1, bottom: 0 }],
])('the range of %j includes 0', (values, range) => {
  expect(chartRange([{ values }])).toEqual(range);
});

// For 60 labels the step is 15, which names 0, 15, 30 and 45, and the last position, 59, is added.
// The expected numbers assume a locale that groups thousands with a comma.
test('axis numbers are short, and about every fourth label is shown', () => {
  const numbers = [1800, 1234.5, 0.001, 250_000, -0.0005, -0].map(chartNumber);
  expect(numbers).toEqual(['1,800', '1,230', '0.001', '2.5E5', '-5E-4', '0']);
  expect([1, 2, 7, 12, 60].map(namedPositions)).toEqual([
    [0],
    [0, 1],
    [0, 2, 4, 6],
    [0, 3, 6, 9, 11],
    [0, 15, 30, 45, 59],
  ]);
});
