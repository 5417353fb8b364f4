import { filesIn } from './isSame.ts';
import type { Call, Memory } from './senders.ts';

const renamed: Record<string, keyof Memory> = {
  tried: 'unanswered',
  sent: 'lastSent',
  known: 'knownIds',
  made: 'newIds',
  told: 'settled',
  newest: 'ownVersion',
};

/**
 * Brings a save that an earlier version has left on this device into today's form: its memory had other
 * names, it had none for what it sets, and it kept the answers of its parts by texts.
 */
export function fromEarlierVersion(call: Call, memory: Memory): void {
  for (const [name, value] of Object.entries(memory)) {
    if (!renamed[name]) continue;
    Object.assign(memory, { [renamed[name]]: value });
    Reflect.deleteProperty(memory, name);
  }
  if (!Array.isArray(call.sets)) call.sets = undefined;
  const { answers = {} } = memory as { answers?: object };
  const files = filesIn(call.sent);
  memory.parts ??= Object.entries(answers).map(([text, answer]) => {
    const file = files.find((one, at) => text === `${at}` || text.endsWith(descriptionOf(one)));
    const isBefore = text.startsWith('known before');
    return { of: file && isBefore ? ['known before', file] : (file ?? text), answer };
  });
}

function descriptionOf(file: Blob): string {
  const { name, size, lastModified } = file as File;
  return JSON.stringify({ name, size, lastModified });
}
