/*
 * Checks how navigation state is read into a handoff: usable drafts and messages come back with
 * the fields of their kind, and the rest gives null.
 */
import { beforeAll, expect, test } from 'vitest';
import { listChatFiles } from '#/ui/files/client.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { connectToTestServer, signIn } from '#server/testBed.ts';
import { parseChatHandoff } from './useChatHandoff.ts';

const skill = { name: 'shopping', title: 'Shopping' };
const model = { model_id: 'ostrel-deep', thinking: 'high' };
const draft = { kind: 'draft', text: 'Hello' };
/**
 * A bare message is read as this, with an empty value for each choice it leaves out. Odd choices
 * fall back to it too: thinking "deep" and project 7 become null, and the text stays.
 */
const send = { kind: 'send', text: 'Hello', files: [], skill: null, model: null, projectId: null };
const files: ChatFile[] = [];

beforeAll(async () => {
  connectToTestServer();
  await signIn();
  // The rows of the table are built before this hook runs and hold this same array, so it must be
  // filled in place.
  files.push(...(await listChatFiles()).data.files);
});

test.each<[string, unknown, unknown]>([
  ['a draft, without its files', { ...draft, files }, draft],
  ['a blank draft', { ...draft, text: ' ' }, null],
  [
    'a skill alone',
    { ...draft, text: '', skill: { ...skill, uses: 3 } },
    { ...draft, text: '', skill },
  ],
  ['a skill without a title', { ...draft, text: '', skill: { name: 'shopping' } }, null],
  ['a bare message', { kind: 'send', text: 'Hello' }, send],
  [
    'a full message',
    { ...send, skill, model, projectId: 'p' },
    { ...send, skill, model, projectId: 'p' },
  ],
  ['files alone', { ...send, text: '', files }, { ...send, text: '', files }],
  ['broken files alone', { ...send, text: '', files: [{ id: 'a' }] }, null],
  ['odd choices', { ...send, model: { ...model, thinking: 'deep' }, projectId: 7 }, send],
  ['another kind', { ...draft, kind: 'steer' }, null],
  ['no text', { kind: 'draft', skill }, null],
  ['no record', 'Hello', null],
])('reads %s', (_, told, expected) => {
  expect(parseChatHandoff(told)).toEqual(expected);
});
