import { useQueryClient } from '@tanstack/react-query';
import { useReducer, useState } from 'react';
import * as z from 'zod/mini';
import { isSame } from '#/api/isSame.ts';
import { type Edit, pick } from '#/api/merging.ts';
import { dismiss, factsOf, type Save, useListOfSaves } from '#/api/saves.ts';
import type { Memory } from '#/api/senders.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import type { SavedForm } from '#/api/useSave.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { KeyValueStore } from '#/platform/platform.ts';
import { randomId } from '#/platform/randomId.ts';
import { readStored } from '#/platform/readStored.ts';

/** Changed fields: as they were just before, and as they are now. */
interface Typed extends Edit<Record<string, unknown>> {
  /** Of an attempt to save them that failed. */
  memory?: Memory | undefined;
}

const nothing: Typed = { from: {}, to: {} };
const isNothing = ({ to }: Typed) => Object.keys(to).length === 0;
/** What was set back follows the record again, or starts as a new form does. */
const withoutSetBack = (typed: Typed): Typed =>
  isSame(typed.from, typed.to) ? { ...nothing, memory: typed.memory } : typed;

export interface FormOptions<Draft> {
  /**
   * For a form that makes something new: what is typed is kept on this device under this name, until it
   * is sent or thrown away. The name says for which thing, place and kind.
   */
  keptAs?: string | undefined;
  /** For a form of a stored record: only these texts, which are written at length, are kept. */
  texts?: readonly (keyof Draft & string)[];
  /** The form stays open for the next one, so it is empty as soon as it is sent. */
  staysOpen?: boolean;
}

/**
 * The values of a form: `change({ amount })` updates some of them, `from` has them without the user's
 * changes. Fields that the user has not changed follow `start`; a function is called only once.
 *
 * Give it to the `useSave` that sends it. What was typed is in one place at a time: the form hands it over
 * at the press. If that fails, the form shows it again and gets it back with the next key; once the form is
 * gone, the shell's notice has it.
 *
 * A form that closes is about one record, even if more is typed while that is saved. One that stays open
 * takes one after the other.
 */
export function useForm<Draft extends object>(
  start: Draft | (() => Draft),
  { keptAs, texts, staysOpen = false }: FormOptions<Draft> = {},
) {
  const { session } = usePlatform().storage;
  const user = useCurrentUser()?.id;
  const cache = useQueryClient();
  const [first] = useState(start);
  const newest = typeof start === 'function' ? first : start;
  const storedAs = keptAs && `ostrel-form:${user}:${keptAs}`;
  const [source] = useState(() => keptAs ?? randomId());
  const [form] = useState(() => {
    const typed = storedAs ? storedTyped(session, storedAs, newest) : nothing;
    return {
      typed,
      isLeftOver: !isNothing(typed),
      sent: nothing,
      save: undefined as Save | undefined,
    };
  });
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useListOfSaves(() => form.save?.state.status);

  const hold = (next: Typed) => {
    const typed = withoutSetBack(next);
    form.typed = typed;
    form.isLeftOver &&= !isNothing(typed);
    // A new thing's form comes back as it was seen, with the choices that it began with.
    const whole = { ...newest, ...sent().to };
    const asSeen = (part: Typed['to']): Typed['to'] =>
      texts ? pick(part, texts) : { ...whole, ...part };
    const kept = isNothing(typed)
      ? typed
      : { ...typed, from: asSeen(typed.from), to: asSeen(typed.to) };
    if (storedAs && isNothing(kept)) session.remove(storedAs);
    else if (storedAs) session.set(storedAs, JSON.stringify(kept));
    redraw();
  };
  /** Once sent it closes, so whatever it holds is about the same new thing. */
  const isOfOne = keptAs !== undefined && !texts && !staysOpen;
  const shows = ({ state: { status } }: Save) => {
    // What has failed comes back to a form that stays open, unless the next one was begun.
    if (staysOpen) return status === 'error' && isNothing(form.typed);
    return status !== 'success' || (isOfOne && !isNothing(form.typed));
  };
  const sent = () => (form.save && shows(form.save) ? form.sent : nothing);
  /** What the form shows, with what is known of the save that it was sent with. */
  const takeBack = (): Typed => {
    const { save, typed } = form;
    const all = {
      from: { ...typed.from, ...sent().from },
      to: { ...sent().to, ...typed.to },
      memory: typed.memory,
    };
    if (!save || !shows(save)) return all;
    form.save = undefined;
    const { id, call, memory } = factsOf(save);
    const stillWaits = save.state.isPaused && memory.sent === undefined;
    if (save.state.status === 'error' || stillWaits) {
      dismiss(cache, save);
      return { ...all, memory };
    }
    const tried = memory.sent ?? call?.sent;
    return isOfOne ? { ...all, memory: { ...memory, tried, follows: id } } : all;
  };
  const change = (part: Partial<Draft>) => {
    const { save } = form;
    if (save?.state.status === 'error' && shows(save)) {
      // What is typed over an entry that may be saved is the next one; the shell's notice has the other.
      const isTypedOver = !isSame({ ...form.sent.to, ...part }, form.sent.to);
      const isNext = staysOpen && isTypedOver && factsOf(save).memory.tried !== undefined;
      form.typed = isNext ? { ...form.sent, memory: undefined } : takeBack();
      form.save = undefined;
    }
    const before = { ...newest, ...sent().to } as Record<string, unknown>;
    const { from, to, memory } = form.typed;
    const next = { from: { ...from }, to: { ...to }, memory };
    for (const [field, value] of Object.entries(part)) {
      if (!(field in next.from)) next.from[field] = before[field];
      next.to[field] = value;
      // A field that was set back has nothing to remember.
      if (!isSame(before[field], value)) continue;
      delete next.from[field];
      delete next.to[field];
    }
    hold(next);
  };

  const handedOver: SavedForm = {
    source,
    staysOpen,
    take() {
      form.sent = takeBack();
      hold(nothing);
      return form.sent.memory ?? {};
    },
    took(save) {
      form.save = save;
      redraw();
    },
    hasMore: () => !isNothing(form.typed),
    shows,
    isLeftOver: texts !== undefined && form.isLeftOver,
    discard() {
      // What is on its way is saved.
      if (form.save?.state.status === 'error') takeBack();
      form.save = undefined;
      hold(nothing);
    },
  };
  return {
    ...handedOver,
    draft: { ...newest, ...sent().to, ...form.typed.to } as Draft,
    from: { ...newest, ...sent().from, ...form.typed.from } as Draft,
    change,
    /** Whether it has something that was typed and not saved. */
    isTouched: !isNothing(form.typed),
  };
}

const fields = z.record(z.string(), z.unknown());
const typedSchema = z.object({ from: fields, to: fields, memory: z.optional(fields) });

/** The form may have got other fields since, or fields of another type. */
function storedTyped(store: KeyValueStore, key: string, start: object): Typed {
  const { from, to, memory } = readStored(store, key, typedSchema) ?? nothing;
  const known = Object.keys(to).filter((field) => {
    const [before, value] = [start[field as keyof typeof start], to[field]];
    return field in start && (before == null || value === null || typeof value === typeof before);
  });
  return withoutSetBack({ from: pick(from, known), to: pick(to, known), memory });
}
