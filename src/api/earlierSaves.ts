import { filesIn } from './isSame.ts';
import type { Call, Memory } from './senders.ts';

/** What earlier versions have left on this device, in today's form. */

const renamed: Record<string, keyof Memory> = {
  tried: 'unanswered',
  sent: 'lastSent',
  known: 'knownIds',
  made: 'newIds',
  told: 'settled',
  newest: 'ownVersion',
};

/** What is remembered of a save: it had other names, and the answers of its parts were kept by texts. */
export function memoryFrom(stored: object, sent?: unknown): Memory {
  const named = Object.entries(stored).map(([name, value]) => [renamed[name] ?? name, value]);
  const { answers, ...memory } = Object.fromEntries(named) as Memory & { answers?: object };
  if (!answers) return memory;
  const files = filesIn(sent);
  const parts = Object.entries(answers).map(([text, answer]) => {
    const file = files.find((one, at) => text === `${at}` || text.endsWith(descriptionOf(one)));
    const isBefore = text.startsWith('known before');
    return { of: file && isBefore ? ['known before', file] : (file ?? text), answer };
  });
  return { parts, ...memory };
}

/** A call: it had no names for what it sets. */
export const callFrom = (call: Call): Call =>
  Array.isArray(call.sets) ? call : { ...call, sets: undefined };

function descriptionOf(file: Blob): string {
  const { name, size, lastModified } = file as File;
  return JSON.stringify({ name, size, lastModified });
}
