/*
 * Pins down how tool calls are shown and classified: their labels, whether they save, the line
 * that sums up their input, how their output is unwrapped and which skill a path belongs to.
 */
import { expect, test } from 'vitest';
import { stepOf } from './testSteps.ts';
import { toolLabel } from './toolLabels.ts';
import { parseToolOutput } from './toolOutput.ts';
import { isSavingTool, skillNameFromRead, toolInputSummary } from './tools.ts';

// A saving verb counts only at the start or after "__", so "resave_job" doesn't save.
test.each([
  ['add_stock', 'Recording kitchen stock', 'Recorded kitchen stock', true],
  ['recommend_watch', 'Looking up a recommendation', 'Prepared a recommendation', false],
  ['apps__save_job', 'Apps  save job', 'Apps  save job', true],
  ['resave_job', 'Resave job', 'Resave job', false],
  ['constructor', 'Constructor', 'Constructor', false],
])('names %s', (name, running, finished, saves) => {
  expect([toolLabel(name, true), toolLabel(name, false), isSavingTool(stepOf(name))]).toEqual([
    running,
    finished,
    saves,
  ]);
});

// A member that isn't text is passed over, as with the command 7. An array is no plain object, so
// its raw text is shown, trimmed.
test.each<[string, unknown, unknown, string]>([
  ['bash', { command: 7, why: 'tidy' }, '', 'tidy'],
  ['grep', { pattern: 'x', path: '/a' }, '', '/a'],
  ['save_job', { id: 1 }, '', ''],
  ['save_job', ' [1] ', '', '[1]'],
  ['web_search', { query: 'rain' }, '', '“rain”'],
  ['read_page', { url: 'https://a.example/b?c#d' }, '', 'a.example/b?c'],
  ['read_page', { url: 'https://a.example' }, { data: { title: 'A' } }, 'A'],
  ['read_page', { url: 'javascript:1' }, { title: 'A' }, 'javascript:1'],
])('sums up %s with %j', (name, input, output, text) => {
  expect(toolInputSummary(stepOf(name, input, output))).toBe(text);
});

// An output with nothing but a notice leaves an empty object, not text.
test.each<[string, unknown]>([
  ['{"notice":"x","data":[1]}', { kind: 'structured', value: [1] }],
  ['{"notice":"x"}', { kind: 'structured', value: {} }],
  ['null', { kind: 'structured', value: null }],
  ['', { kind: 'text', text: '' }],
])('reads the output %s', (text, read) => expect(parseToolOutput(text)).toEqual(read));

const skill = '/data/ostrel/skills/plan-week/SKILL.md';
// A foreign host, a bad escape and a relative path give no skill, nor do a double hyphen and a
// name of 60 + 5 = 65 characters, one over the limit.
test.each([
  [`@${skill}`, 'plan-week'],
  [`file://${skill.replace('-', '%2D')}`, 'plan-week'],
  [`/tmp/.././/${skill}`, 'plan-week'],
  [`~/../..${skill}`, 'plan-week'],
  [`file://elsewhere${skill}`, undefined],
  ['file:///%', undefined],
  [skill.slice(1), undefined],
  [skill.replace('-', '--'), undefined],
  [skill.replace('plan', 'p'.repeat(60)), undefined],
])('finds the skill in %s', (path, name) => {
  expect(skillNameFromRead(stepOf('read', { path }))).toBe(name);
});
