import { useQueryClient } from '@tanstack/react-query';
import { useEffectEvent, useLayoutEffect, useReducer, useState } from 'react';
import { isSame } from '#/api/isSame.ts';
import { pick } from '#/api/merging.ts';
import { isRecord } from '#/api/recognition.ts';
import { dismiss, factsOf, type Save, useSaves } from '#/api/saves.ts';
import { hasWaited, wasNeverSent } from '#/api/waiting.ts';
import { randomId } from '#/platform/randomId.ts';
import { isNothing, nothing, type Typed, useKeptForms } from './keptForms.ts';

export interface FormOptions<Draft> {
  /**
   * For a form that makes something new: what is typed or chosen is kept on this device under this name,
   * until it is sent or thrown away. The name says for which thing, place and kind. If the user changes the
   * kind in the open form, what was typed goes along.
   */
  keptAs?: string | undefined;
  /** For a form of a stored record: only these texts, which are written at length, are kept. */
  texts?: readonly (keyof Draft & string)[];
  /** The form stays open for the next one, so it is empty as soon as it is sent. */
  staysOpen?: boolean;
  /** Fields that the next one has from the last. */
  nextKeeps?: readonly (keyof Draft & string)[];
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
  { keptAs, texts, staysOpen = false, nextKeeps = [] }: FormOptions<Draft> = {},
) {
  const { typedIn, keep } = useKeptForms();
  const cache = useQueryClient();
  const [first] = useState(start);
  const untouched = typeof start === 'function' ? first : start;
  const [source] = useState(() => keptAs ?? randomId());
  const [opened] = useState(() => (keptAs ? typedIn(keptAs, untouched) : nothing));
  const [form] = useState(() => {
    const isLeftOver = texts !== undefined && !isNothing(opened);
    const [fromLast, save] = [{} as Partial<Draft>, undefined as Save | undefined];
    return { typed: opened, isLeftOver, keptAs, fromLast, sent: nothing, save, stayedOpen: false };
  });
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useSaves((save) => save === form.save);

  /** Once sent it closes, so whatever it holds is about the same new thing. */
  const isOfOne = keptAs !== undefined && !texts && !staysOpen;
  const hasMore = () => !isNothing(form.typed);
  /** The last save, as long as the form shows what was sent with it, beneath what was typed since. */
  const shownSave = () => {
    const { save, stayedOpen } = form;
    if (!save || stayedOpen) return save?.state.status === 'error' ? save : undefined;
    if (isOfOne && hasMore()) return save;
    const { status } = save.state;
    // One that waits for the network is safe, and the next press is one more; not if it was typed on.
    const isSafe = isOfOne && form.typed === nothing && status === 'pending' && hasWaited(save);
    return status === 'success' || isSafe ? undefined : save;
  };
  // What a form showed when it was sent belongs to that record, though nobody touched it.
  const { memory: last } = shownSave() ? form.sent : form.typed;
  const newest = { ...untouched, ...form.fromLast, ...last?.untouched };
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
    const follows = { unanswered: memory.lastSent ?? call?.sent, follows: id, untouched: newest };
    return { from, to, memory: isOfOne ? { ...memory, ...follows } : undefined };
  };
  /** From here on, the form itself has what it shows; as the next one, it leaves the last save alone. */
  const takeBack = (isNext = false) => {
    const save = shownSave();
    const { memory, ...all } = shown();
    form.typed = isNext ? all : { ...all, memory };
    form.save = undefined;
    if (save && comesBack(save) && !isNext) dismiss(cache, save);
  };
  const hold = (typed: Typed) => {
    form.typed = typed;
    form.isLeftOver &&= hasMore();
    const { to, ...rest } = texts ? typed : shown();
    const kept = texts ? pick(to, texts) : { ...form.fromLast, ...to };
    if (keptAs) keep(keptAs, hasMore() ? { ...rest, to: kept } : nothing);
    redraw();
  };
  const change = (part: Partial<Draft>) => {
    const save = shownSave();
    const mayBeSaved = save && factsOf(save).memory.unanswered !== undefined;
    // What is typed over such an entry is the next one; the shell's notice has the other.
    const isNext = staysOpen && mayBeSaved && !isSame({ ...form.sent.to, ...part }, form.sent.to);
    if (save?.state.status !== 'pending') takeBack(isNext);
    const { from, to, memory } = form.typed;
    const next: Typed['to'] = { ...to, ...part };
    // Left while it was sent, and opened again: what is typed over there is another thing, "Day 2" beside "Day 1".
    const first: Typed['to'] = { ...newest, ...opened.to };
    const isOver = (at: string) => isTypedOver(first[at] || opened.from[at], next[at]);
    const isOther = memory?.follows && memory === opened.memory && Object.keys(part).some(isOver);
    const base: Typed['to'] = { ...(isOther ? untouched : newest), ...(form.save && form.sent.to) };
    // What is set back follows the record again, or starts as in a new form.
    const isSetBack = (field: string) => field in part && isSame(base[field], next[field]);
    const changed = Object.keys(next).filter((field) => !isSetBack(field));
    const edit = { from: pick({ ...base, ...from }, changed), to: pick(next, changed) };
    hold({ ...edit, memory: isOther ? undefined : memory });
  };
  /** What was typed goes along; an empty form shows what was begun of the other kind. */
  const changeKind = useEffectEvent(() => {
    if (!keptAs || !form.keptAs) return;
    takeBack();
    if (hasMore()) keep(form.keptAs, nothing);
    hold(hasMore() ? form.typed : typedIn(keptAs, newest));
    form.keptAs = keptAs;
  });
  useLayoutEffect(() => {
    if (keptAs !== form.keptAs) changeKind();
  }, [keptAs, form]);

  const { from, to } = shown();
  return {
    source,
    staysOpen,
    get save() {
      return form.save;
    },
    take() {
      takeBack();
      return form.typed.memory ?? {};
    },
    took(save: Save) {
      const seen = { ...newest, ...form.typed.to };
      form.sent = form.typed;
      const chosen = nextKeeps.filter((field) => !isSame(untouched[field], seen[field]));
      form.fromLast = pick(seen, chosen) as Partial<Draft>;
      form.save = save;
      form.stayedOpen = staysOpen;
      hold(nothing);
    },
    hasMore,
    isLeftOver: form.isLeftOver,
    /** Whether it shows anything that the user could throw away. */
    isBegun: !isNothing({ from, to }),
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
const comesBack = (save: Save) => save.state.status === 'error' || wasNeverSent(save);

/** Adding to a value, or cutting it, is none. Of a period, both times are changed: one alone is corrected. */
function isTypedOver(was: unknown, is: unknown): boolean {
  if (isRecord(was)) return Object.keys(was).every((at) => !isSame(was[at], Object(is)[at]));
  const [before, now] = [`${was ?? ''}`, `${is ?? ''}`];
  // What is typed anew may begin with the same letters.
  return !now.startsWith(before) && !(before.startsWith(now) && now.length > before.length / 2);
}
