import type * as z from 'zod/mini';
import type { KeyValueStore } from './platform.ts';

/** The JSON kept under a key, or undefined when there is none, or none of the form asked for. */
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
