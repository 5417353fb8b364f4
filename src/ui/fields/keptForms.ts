import * as z from 'zod/mini';
import { memoryFrom } from '#/api/earlierSaves.ts';
import { type Edit, pick } from '#/api/merging.ts';
import type { Memory } from '#/api/senders.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { readStored } from '#/platform/readStored.ts';

/** Changed fields: as they were just before, and as they are now. */
export interface Typed extends Edit<Record<string, unknown>> {
  /** Of an earlier attempt to save them. */
  memory?: Memory | undefined;
}

export const nothing: Typed = { from: {}, to: {} };
export const isNothing = ({ to }: Typed) => Object.keys(to).length === 0;

const fields = z.record(z.string(), z.unknown());
const typedSchema = z.object({ from: fields, to: fields, memory: z.optional(fields) });

/** What was typed into forms and not sent: kept on this device, under the name of its form. */
export function useKeptForms() {
  const { session } = usePlatform().storage;
  const user = useCurrentUser()?.id;
  const placeOf = (name: string) => `ostrel-form:${user}:${name}`;
  /** The names of all that hold something; the last one typed into is the last. */
  const namesAt = `ostrel-forms:${user}`;
  const names = () => readStored(session, namesAt, z.array(z.string())) ?? [];
  const keep = (name: string, typed: Typed): void => {
    const others = names().filter((one) => one !== name);
    if (isNothing(typed)) session.remove(placeOf(name));
    else session.set(placeOf(name), JSON.stringify(typed));
    session.set(namesAt, JSON.stringify(isNothing(typed) ? others : [...others, name]));
  };
  return {
    /** The form may have got other fields since, or fields of another type. */
    typedIn(name: string, start: object): Typed {
      const { from, to, memory } = readStored(session, placeOf(name), typedSchema) ?? nothing;
      const known = Object.keys(to).filter((field) => {
        const [before, value] = [start[field as keyof typeof start], to[field]];
        return (
          field in start && (before == null || value === null || typeof value === typeof before)
        );
      });
      return { from: pick(from, known), to: pick(to, known), memory: memory && memoryFrom(memory) };
    },
    keep,
    /** Which of these forms was typed into last, if any of them holds something. */
    lastOf: (forms: readonly string[]) => names().findLast((name) => forms.includes(name)),
  };
}
