import type * as z from 'zod/mini';
import type { KeyValueStore } from './platform.ts';

/** The JSON stored under a key, or undefined if there is none or it does not match the schema. */
export function readStored<Value>(
  store: Pick<KeyValueStore, 'get'>,
  key: string,
  schema: z.ZodMiniType<Value>,
): Value | undefined {
  const text = store.get(key);
  if (text === null) return undefined;
  try {
    return schema.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}
