/*
 * Checks a reply on its way from stream events to a finished turn: events fold into segments,
 * steered messages are merged in, and stored messages are joined into turns whose calls are
 * grouped and timed. Where time matters it is passed in as a number, so the expected values are
 * exact. The builders' defaults matter too, since a step's id is its name unless a test gives
 * another.
 */
import { expect, test } from 'vitest';
import type { ChatMessage } from '../records.ts';
import { formatReplyDuration, formatStepDuration, groupDuration } from './durations.ts';
import {
  applyStreamEvent,
  initialLiveReply,
  mergeSteeredMessages,
  type ReplySegment,
  type ToolSegment,
} from './segments.ts';
import type { ChatStreamEvent } from './stream.ts';
import { itemOf, stepOf } from './testSteps.ts';
import { buildAssistantTurn, buildTurns } from './turns.ts';
import { groupToolSteps } from './work/progress.ts';

const call = (id: string, name = 'ls', input = {}): ToolSegment => ({
  kind: 'tool',
  step: stepOf(name, input, '', { id }),
});

test('events become segments in their order, and a finished thought never grows', () => {
  // Shares the id "ls" with the finished step below, which is how the end event finds the call to
  // replace.
  const running = stepOf('ls', {}, '', { status: 'running' });
  const events: ChatStreamEvent[] = [
    { name: 'phase', data: { phase: 'thinking' } },
    { name: 'thinking_delta', data: { delta: 'a' } },
    { name: 'phase', data: { phase: 'thinking' } },
    { name: 'thinking_delta', data: { delta: 'b' } },
    { name: 'tool_start', data: running },
    { name: 'text_delta', data: { delta: 'c' } },
    { name: 'tool_end', data: stepOf('ls') },
    { name: 'text_delta', data: { delta: 'd' } },
    { name: 'tool_end', data: stepOf('unseen') },
    { name: 'thinking_delta', data: { delta: 'e' } },
  ];
  // The index of each event serves as the time: the thought opens at 0 and the tool start closes
  // it at 4. The tool end at 6 replaces its call in place, so "c" and "d" still join into one
  // text.
  expect(
    events.reduce((reply, one, at) => applyStreamEvent(reply, one, at), initialLiveReply),
  ).toEqual({
    phase: 'thinking',
    segments: [
      { kind: 'thinking', text: 'ab', startedAt: 0, endedAt: 4 },
      { kind: 'tool', step: stepOf('ls'), startedAt: 4, endedAt: 6 },
      { kind: 'text', text: 'cd' },
      { kind: 'tool', step: stepOf('unseen'), startedAt: 8, endedAt: 8 },
      { kind: 'thinking', text: 'e', startedAt: 9 },
    ],
  });
});

test('a steered message is listed once, after the call at which it was read', () => {
  const steer = (id: string, after_steps: number, read = true) => ({
    id,
    content: id,
    after_steps,
    files: [],
    read,
  });
  const names = (segments: ReplySegment[]) =>
    segments.map((one) => (one.kind === 'steered' ? one.message.id : one.kind)).join(' ');
  // Only "none" is due before the first call. One call isn't enough for "two", so it ends up last
  // with "unread", in the order given.
  const early = mergeSteeredMessages(
    [call('1')],
    [steer('unread', 0, false), steer('two', 2), steer('none', 0)],
  );
  expect(names(early)).toBe('none tool unread two');
  // The activity lags behind the stream: it still has "two" as unread.
  const later = mergeSteeredMessages([...early, call('2'), call('3')], [steer('two', 2, false)]);
  // The copy already among the segments wins, so "two" stays read and moves to its place after the
  // second call.
  expect(names(later)).toBe('none tool tool two tool unread');
});

test('the messages of one reply are one turn, whose last text is the reply', () => {
  const message = (
    role: ChatMessage['role'],
    content: string,
    second: number,
    attachments = {},
  ) => ({
    ...{ id: `m${second}`, role, content, attachments },
    created_at: `2026-03-09T10:00:0${second}Z`,
  });
  // Both notes have the id "A", so they count as one item: the later value at the earlier
  // position.
  const [note, renamed] = [itemOf('note', 'A'), itemOf('note', 'B', { id: 'A' })];
  const [opening, , turn] = buildTurns([
    message('assistant', 'Hello', 0),
    message('user', 'Go', 1),
    message('assistant', 'First', 2, { reasoning: 'Hm', activity: [stepOf('ls')], items: [note] }),
    message('assistant', 'Done', 3, { items: [itemOf('meal', 'A'), renamed] }),
    message('assistant', ' ', 5, { activity: [stepOf('bash')] }),
  ]).map((one) => (one.role === 'assistant' ? buildAssistantTurn(one) : one));
  // No user message came before it, so there is no time to count from.
  expect(opening).not.toHaveProperty('duration');
  // The blank last message can't be the reply, yet its time counts: from second 1 to second 5 is
  // 4000 ms.
  expect(turn).toMatchObject({
    id: 'm2',
    content: 'Done',
    duration: 4000,
    items: [renamed, { kind: 'meal' }],
    segments: [
      { text: 'Hm' },
      { text: 'First' },
      { step: { name: 'ls' } },
      { step: { name: 'bash' } },
    ],
  });
});

test('calls of one tool are grouped, but not across a skill or even an empty thought', () => {
  const skill = call('s', 'read', { path: '/data/ostrel/skills/plan-week/SKILL.md' });
  const reads = (...ids: string[]) => ids.map((id) => call(id, 'read'));
  const entries = groupToolSteps([
    ...reads('1', '2'),
    skill,
    ...reads('3'),
    { kind: 'thinking', text: '' },
    ...reads('4'),
    call('5'),
  ]);
  // The empty thought gives no entry itself but keeps reads 3 and 4 apart.
  expect(entries.map((one) => ('members' in one ? one.members.length : one.kind))).toEqual([
    2,
    'skill',
    1,
    1,
    1,
  ]);
});

test('durations', () => {
  const measured: ToolSegment = { kind: 'tool', step: stepOf('ls', {}, '', { duration_ms: 300 }) };
  // Without start times the durations are summed, and a call with none adds 0: 300 + 300 + 0.
  expect(groupDuration([measured, measured, call('1')], 0)).toBe(600);
  // The ends are 1000 + 300 = 1300 and 950, and the first start is 900, so 1300 - 900 = 400.
  expect(
    groupDuration(
      [
        { ...measured, startedAt: 1000 },
        { ...call('1'), startedAt: 900, endedAt: 950 },
      ],
      0,
    ),
  ).toBe(400);
  expect([59_400, 59_600, 65_000].map(formatReplyDuration)).toEqual(['59s', '1m 0s', '1m 5s']);
  // 9950 ms rounds to 100 tenths, which is already too many for the form with a decimal.
  expect([-5, 9949, 9950, 59_500].map(formatStepDuration)).toEqual([
    '0.0s',
    '9.9s',
    '10s',
    '1m 00s',
  ]);
});
