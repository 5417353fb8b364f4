import { useQueryClient } from '@tanstack/react-query';
import { useReducer, useState } from 'react';
import * as z from 'zod/mini';
import { isSame } from '#/api/isSame.ts';
import { type Edit, pick } from '#/api/merging.ts';
import { dismiss, factsOf, type Save, useSaves } from '#/api/saves.ts';
import type { Memory } from '#/api/senders.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { KeyValueStore } from '#/platform/platform.ts';
import { randomId } from '#/platform/randomId.ts';
import { readStored } from '#/platform/readStored.ts';

/** Changed fields: as they were just before, and as they are now. */
interface Typed extends Edit<Record<string, unknown>> {
  /** Of an earlier attempt to save them. */
  memory?: Memory | undefined;
}

const nothing: Typed = { from: {}, to: {} };
const isNothing = ({ to }: Typed) => Object.keys(to).length === 0;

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
 * Give it to the `useSave` that sends it. What was typed is in one place at a time:
 * - in the form, until the press, and under its name on this device
 * - then with the save. The form shows it until the record has it, and what is typed since is laid over it.
 *   A form that stays open is empty for the next one instead
 * - if the save fails, in the form again from the next key or press on; once the form is gone, the shell's
 *   notice has it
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
    const isLeftOver = texts !== undefined && !isNothing(typed);
    return { typed, isLeftOver, sent: nothing, save: undefined as Save | undefined };
  });
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useSaves((save) => save === form.save);

  /** Once sent it closes, so whatever it holds is about the same new thing. */
  const isOfOne = keptAs !== undefined && !texts && !staysOpen;
  const hasMore = () => !isNothing(form.typed);
  /** The last save, as long as the form shows what was sent with it, beneath what was typed since. */
  const shownSave = () => {
    const status = form.save?.state.status;
    const isShown = staysOpen ? status === 'error' : status !== 'success' || (isOfOne && hasMore());
    return isShown ? form.save : undefined;
  };
  /** All that the form shows, as one change. */
  const shown = (): Typed => {
    const save = shownSave();
    if (!save) return form.typed;
    const { id, call, memory } = factsOf(save);
    const { sent, typed } = form;
    const to = { ...sent.to, ...typed.to };
    if (comesBack(save)) return { from: { ...typed.from, ...sent.from }, to, memory };
    // What is on its way is taken to arrive.
    const from = { ...sent.from, ...typed.from };
    const tried = memory.sent ?? call?.sent;
    return { from, to, memory: isOfOne ? { ...memory, tried, follows: id } : undefined };
  };
  /** From here on, the form itself has what it shows; as the next one, it leaves the last save alone. */
  const takeBack = (isNext = false) => {
    const save = shownSave();
    const { memory, ...all } = shown();
    form.typed = isNext ? all : { ...all, memory };
    form.save = undefined;
    if (save && comesBack(save) && !isNext) dismiss(cache, save);
  };
  const hold = (next: Typed) => {
    // What was set back follows the record again, or starts as a new form does.
    const typed = isSame(next.from, next.to) ? { ...nothing, memory: next.memory } : next;
    form.typed = typed;
    form.isLeftOver &&= hasMore();
    // A new thing's form comes back as it was seen, with the choices that it began with.
    const seen = { ...newest, ...shown().to };
    const asSeen = (part: Typed['to']) => (texts ? pick(part, texts) : { ...seen, ...part });
    const kept = { ...typed, from: asSeen(typed.from), to: asSeen(typed.to) };
    if (storedAs && isSame(kept.from, kept.to)) session.remove(storedAs);
    else if (storedAs) session.set(storedAs, JSON.stringify(kept));
    redraw();
  };
  const change = (part: Partial<Draft>) => {
    const save = shownSave();
    const mayBeSaved = save && factsOf(save).memory.tried !== undefined;
    // What is typed over such an entry is the next one; the shell's notice has the other.
    const isNext = staysOpen && mayBeSaved && !isSame({ ...form.sent.to, ...part }, form.sent.to);
    if (save?.state.status !== 'pending') takeBack(isNext);
    const before: Typed['from'] = { ...newest, ...(form.save && form.sent.to) };
    const { from, to, memory } = form.typed;
    const next = { ...to, ...part };
    const changed = Object.keys(next).filter((field) => !isSame(before[field], next[field]));
    hold({ from: pick({ ...before, ...from }, changed), to: pick(next, changed), memory });
  };

  const { from, to } = shown();
  return {
    source,
    staysOpen,
    save: form.save,
    take() {
      takeBack();
      return form.typed.memory ?? {};
    },
    took(save: Save) {
      form.sent = form.typed;
      form.save = save;
      hold(nothing);
    },
    hasMore,
    isLeftOver: form.isLeftOver,
    discard() {
      // What is on its way is saved.
      if (form.save?.state.status === 'error') dismiss(cache, form.save);
      form.save = undefined;
      hold(nothing);
    },
    draft: { ...newest, ...to } as Draft,
    from: { ...newest, ...from } as Draft,
    change,
  };
}

/** It has failed, or was never sent: its form can have it back. */
const comesBack = (save: Save) =>
  save.state.status === 'error' || (save.state.isPaused && factsOf(save).memory.sent === undefined);

const fields = z.record(z.string(), z.unknown());
const typedSchema = z.object({ from: fields, to: fields, memory: z.optional(fields) });

/** The form may have got other fields since, or fields of another type. */
function storedTyped(store: KeyValueStore, key: string, start: object): Typed {
  const { from, to, memory } = readStored(store, key, typedSchema) ?? nothing;
  const known = Object.keys(to).filter((field) => {
    const [before, value] = [start[field as keyof typeof start], to[field]];
    return field in start && (before == null || value === null || typeof value === typeof before);
  });
  return { from: pick(from, known), to: pick(to, known), memory };
}
