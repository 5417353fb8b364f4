import { useQueryClient } from '@tanstack/react-query';
import { type FocusEvent, useReducer, useState } from 'react';
import { isSame } from '#/api/isSame.ts';
import { type Edit, merged } from '#/api/merging.ts';
import { areInTurn, dismiss, factsOf, type Save, unsaved } from '#/api/saves.ts';
import { isOffline, isSetSince } from '#/api/senders.ts';
import { savedOrSafe, wasNeverSent } from '#/api/waiting.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { useSaveOnLeaving } from './useSaveOnLeaving.ts';

/** The `useSave` of a change. */
export interface SavingOfText<Text> {
  /** Names the record and the text. */
  source: string;
  mutateAsync: (edit: Edit<Text>, options: { isAsked: false }) => Promise<unknown>;
  isPending: boolean;
  error: unknown;
  lastSave: Save | undefined;
}

export interface SelfSavingOptions<Text> {
  /** How long a pause in typing lasts before the text is saved, in milliseconds. */
  pause?: number;
  /** What is wrong with a text. Such a text stays in its field, and is not sent. */
  problemOf?: ((text: Text) => string | undefined) | undefined;
}

/**
 * A text, or a record of several, that saves itself: after a pause in typing, when its field is left, and
 * when the page is left or hidden. Each time that is one more save of `saving`.
 */
export function useSelfSaving<Text>(
  value: Text,
  saving: SavingOfText<Text>,
  { pause = 800, problemOf }: SelfSavingOptions<Text> = {},
) {
  const cache = useQueryClient();
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const [field] = useState(() => ({
    hasFocus: false,
    /** The focus went with the whole window: who comes back sees what was changed elsewhere meanwhile. */
    isAway: false,
    /** What the field shows since it got the focus: no answer replaces it. */
    typed: undefined as { text: Text } | undefined,
    /** The text before the changes that were not sent yet. */
    from: undefined as { text: Text } | undefined,
    timer: undefined as ReturnType<typeof setTimeout> | undefined,
    lastSave: Promise.resolve(true),
  }));
  const { lastSave } = saving;
  // What was sent is shown until the record has it. Other texts of the record may have been saved since.
  const saves = unsaved(cache).filter((save) => factsOf(save).source === saving.source);
  const sent = saves.reduce((text, save) => withChange(text, save), value);
  const problem = field.typed && problemOf?.(field.typed.text);

  const send = useStableCallback((): Promise<boolean> => {
    clearTimeout(field.timer);
    const { from, typed } = field;
    if (typed && problemOf?.(typed.text) !== undefined) return Promise.resolve(false);
    field.from = undefined;
    if (!field.hasFocus) field.typed = undefined;
    redraw();
    // What had failed may have been sent again since.
    if (!saving.isPending && !saving.error) field.lastSave = Promise.resolve(true);
    if (!from || !typed) return field.lastSave;
    const isTypedOver = (save: Save) => isSame(withoutChange(typed.text, save), typed.text);
    // What was refused goes along, also if it was still on its way at the first key. Of what was refused earlier, only
    // what is typed over.
    const isTaken = (save: Save) => save === lastSave || isTypedOver(save);
    const refused = saves.filter((save) => save.state.status === 'error' && isTaken(save));
    const start = refused.reduceRight(withoutChange, from.text);
    // A change that was taken back is a change too: the server may have it.
    const edit = { from: isSame(start, typed.text) ? from.text : start, to: typed.text };
    if (isSame(edit.from, edit.to)) return field.lastSave;
    // Who writes for an hour without a network has one text to send, not one for each pause.
    const isUntried = (save: Save) => wasNeverSent(save) && !factsOf(save).memory.unanswered;
    // What was done since may count on it, such as a step that is "Done".
    const isCountedOn = (save: Save) =>
      unsaved(cache).some((one) => {
        const [{ id, call }, since] = [factsOf(save), factsOf(one)];
        return areInTurn(one, save) && since.id > id && since.call?.by !== call?.by;
      });
    const isWaiting = (save: Save) => isUntried(save) && isTypedOver(save) && !isCountedOn(save);
    const waiting = saves.filter(isWaiting);
    edit.from = waiting.reduceRight(withoutChange, edit.from);
    field.lastSave = saving.mutateAsync(edit, { isAsked: false }).then(
      () => true,
      () => false,
    );
    for (const save of waiting) dismiss(cache, save);
    return field.lastSave;
  });
  /** Resolves to whether all of it is on the server, or waits for the network. */
  const saveNow = async (): Promise<boolean> => {
    // Only an earlier text that is being sent is waited for, not one that waits for the network.
    // Never at once: the focus may be moving to something else in the same record.
    await (isOffline() || savedOrSafe(field.lastSave));
    return savedOrSafe(send());
  };
  useSaveOnLeaving(() => void send());

  return {
    text: field.typed ? field.typed.text : sent,
    change: (text: Text) => {
      field.from ??= { text: field.typed?.text ?? sent };
      field.typed = { text };
      clearTimeout(field.timer);
      field.timer = setTimeout(saveNow, pause);
      redraw();
    },
    saveNow,
    /** What is wrong with the text in the field. */
    problem,
    /** Whether something was typed that was not sent yet. */
    isUnsent: field.from !== undefined,
    /** For the field, or for an element around several. */
    handlers: {
      onFocus: () => {
        field.hasFocus = true;
        if (!field.isAway) field.typed ??= { text: sent };
      },
      onBlur: ({ target }: FocusEvent) => {
        field.hasFocus = false;
        field.isAway = target === document.activeElement;
        void saveNow();
      },
    },
  };
}

/**
 * Of a record of several texts, the change of a save replaces only those that it sets; after a failure, those that
 * "Retry" would still set.
 */
function withChange<Text>(
  text: Text,
  { state, meta }: Save,
  { from, to } = state.variables as Edit<Text>,
  clash = (mine: unknown, _theirs: unknown) => mine,
): Text {
  const { call, memory } = factsOf({ meta });
  const givesWay = state.status === 'error' || memory.isBehind === true;
  // By the path of the record, each text has the name that saves have for it.
  const at = (one: Text) => ({ [`${call?.about}`]: one });
  const isLeft = (name: string) => givesWay && isSetSince(memory, [name]);
  return Object.values(
    merged(at(from), at(to), at(text), { clash, isSetSince: isLeft }),
  )[0] as Text;
}

/** What was typed over since stays. */
function withoutChange<Text>(text: Text, save: Save): Text {
  const { from, to } = save.state.variables as Edit<Text>;
  return withChange(text, save, { from: to, to: from }, (_, typed) => typed);
}
