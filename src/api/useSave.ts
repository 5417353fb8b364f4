import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { randomId } from '#/platform/randomId.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { useIsShown } from './appData.ts';
import { forgetOnceLeft, listOfKeys, type ReadsOfSave, showSaved } from './readAgain.ts';
import { idsIn, listIn } from './recognition.ts';
import {
  currentOwner,
  dismiss,
  factsOf,
  type KindOfSave,
  type PageOfSave,
  press,
  repeat,
  type Save,
  savesIn,
  useSaves,
} from './saves.ts';
import { type Call, isAgain, isSetSince, type Memory } from './senders.ts';
import { drawIntoReads } from './useOnTheirWay.ts';
import { hasWaited, whileSent } from './waiting.ts';

export interface SaveOptions<Sent = void, Answered = unknown>
  extends ReadsOfSave<Sent>,
    KindOfSave,
    Pick<PageOfSave, 'reasonOf'> {
  /** The form that it is sent from: a `useForm`. */
  form?: SavedForm | undefined;
  /** The name of the field that it is sent from, which shows its last save again after a reload. */
  source?: string | undefined;
  /** Puts the answer into the cache, before anything is refetched. */
  store?: ((answer: Answered, sent: Sent, cache: QueryClient) => void) | undefined;
  /** What the shell says if it fails and the screen is gone. */
  ifFailed?: string | ((sent: Sent) => string | undefined) | undefined;
  /** The text that was typed, which the shell then shows too. */
  textOf?: ((sent: Sent) => string | null | undefined) | undefined;
  /** Called when it is done, even if its component is gone by then; a form's only if that still shows it. */
  onSaved?: ((sent: Sent, answer: Answered) => void) | undefined;
}

/** `appSave` gives `changes` for all saves of an app. */
export type CompleteSaveOptions<Sent, Answered = unknown> = SaveOptions<Sent, Answered> &
  Required<Pick<SaveOptions, 'changes'>>;

/** What a save needs of its form: a `useForm`. */
export interface SavedForm {
  source: string;
  /** It takes one after the other, and is empty as soon as one is sent. */
  staysOpen: boolean;
  /** What is known of earlier attempts with what it shows. */
  take: () => Memory;
  /** Hands that over to its new save. */
  took: (save: Save) => void;
  /** The last one, unless the form has gone on to something else since. */
  save: Save | undefined;
  /** Whether something was typed since the last save. */
  hasMore: () => boolean;
  /** Whether it shows texts of an earlier visit that were never saved. */
  isLeftOver: boolean;
  discard: () => void;
}

/**
 * Something that the user saves: `callOf` describes what to send.
 *
 *     const removing = useSave(() => remove(path), { changes: walletKey });
 *     removing.mutate(undefined, leavePage);
 *
 * It is pending until the visible screens show the change, so that a dialog closes onto fresh data. Its failure
 * is shown by `SaveFailure` or the dialog that is given it, and by the shell as soon as neither is on view.
 */
export const useSave = <Sent = void, Answered = unknown>(
  callOf: (sent: Sent) => Call<Answered>,
  options: CompleteSaveOptions<Sent, Answered>,
) => usePresses<Sent, Answered>((sent) => ({ call: callOf(sent) }), options);

/** The same for work that only this page can do, such as asking the phone. A reload ends it. */
export const useWork = <Sent = void, Answered = unknown>(
  work: (sent: Sent) => Promise<Answered>,
  options: CompleteSaveOptions<Sent, Answered>,
) => usePresses<Sent, Answered>((sent) => ({ work: () => work(sent) }), options);

/** What may follow a press: `mutate` takes `goOn`, `mutateForAnswer` takes `whenSaved`, `mutateAndOpen` takes `open`. */
interface PressOptions<Answered> {
  /** False for a text that saves itself: that is no answer to a question of the last save. */
  isAsked?: boolean;
  /**
   * Closes a dialog or leaves a page once the save is safe. That is when it has its answer, or when it has to wait
   * for the network: then there is none yet, and the shell says if it fails later.
   */
  goOn?: ((answer?: Answered) => void) | undefined;
  /** Takes the answer, however late it comes, while its component is still shown. */
  whenSaved?: ((answer: Answered) => void) | undefined;
  /**
   * Opens what was made, for one who has waited for it: not for one who has gone on to something else, here or on
   * another page, or was let go because the network was missing.
   */
  open?: ((answer: Answered) => void) | undefined;
}

function usePresses<Sent, Answered>(
  whatOf: (sent: Sent) => { call?: Call; work?: () => Promise<unknown> },
  options: CompleteSaveOptions<Sent, Answered>,
) {
  const cache = useQueryClient();
  const [ownSource] = useState(randomId);
  // What is saved because the user was signed out is still theirs.
  const [owner] = useState(currentOwner);
  const isShown = useIsShown();
  const { form } = options;
  const source = form?.source ?? options.source ?? ownSource;

  const [pressed, setPressed] = useState('');
  // Until the first press, what an earlier visit has sent counts, unless it was saved.
  const last = useSaves((save) => factsOf(save).source === source).findLast((save) => {
    const { id } = factsOf(save);
    return id === pressed || (id > pressed && save.state.status !== 'success');
  });

  const putIntoCache = useStableCallback(async (save: Save, sent: Sent, answer: Answered) => {
    options.store?.(answer, sent, cache);
    // Who has come back to its page is to see that it is gone.
    const deletes = isShown.current ? options.deletes : undefined;
    await showSaved(cache, { ...options, deletes }, sent, save.options.scope?.id);
  });
  /** Whether its screen can go on from this save. */
  const isDoneWith = useStableCallback((save: Save): boolean => {
    if (!form) return true;
    // What was typed since, or sent after this save, keeps its form open.
    const isLast = !form.hasMore() && (form.save === save || !isUnderWay(form.save));
    // A form that was left is not closed: another may be open.
    return isShown.current && (form.staysOpen || isLast);
  });
  // A callback of its own, called after the refetch, so that it sees the component as it is drawn by then.
  const whenDone = useStableCallback((sent: Sent, answer: Answered) => {
    options.onSaved?.(sent, answer);
  });
  const mutateAsync = useStableCallback(
    (
      sent: Sent,
      { isAsked = true, goOn, whenSaved, open }: PressOptions<Answered> = {},
    ): Promise<Answered> => {
      const { ifFailed } = options;
      const { call, work } = whatOf(sent);
      const facts = {
        owner,
        source,
        call,
        memory: {
          // Undefined if it isn't in the cache: the save then looks for itself.
          knownIds: idsKnownTo(cache, call),
          ...(form ? form.take() : takeFailed(cache, source, call, isAsked, last)),
        },
        changes: listOfKeys(options.changes),
        message: typeof ifFailed === 'function' ? ifFailed(sent) : ifFailed,
        text: options.textOf?.(sent) ?? undefined,
      };
      const pressedAt = window.location.pathname;
      let isAwaited = true;
      let hasGoneOn = false;
      const goOnOnce = (answer?: Answered) => {
        // The next one may have been begun in the same form.
        if (!hasGoneOn && isShown.current && !form?.hasMore()) goOn?.(answer);
        hasGoneOn = true;
      };
      const letGo = () => {
        isAwaited = false;
      };
      const whenSent = (one: Save) => {
        const whenSafe = () => {
          letGo();
          if (isDoneWith(one)) goOnOnce();
          if (call?.deletes) drawIntoReads(cache, one);
        };
        whileSent(cache, one, whenSafe, letGo);
      };
      const whenAnswered = async (answer: unknown) => {
        await putIntoCache(save, sent, answer as Answered);
        if (isDoneWith(save)) {
          whenDone(sent, answer as Answered);
          if (isShown.current) whenSaved?.(answer as Answered);
          goOnOnce(answer as Answered);
          // The next press here may have sent it once more.
          const isLast = savesFrom(cache, source).at(-1) === save;
          const isHere = window.location.pathname === pressedAt;
          if (isAwaited && isLast && isHere) open?.(answer as Answered);
        }
        // Not earlier: its own page may need what was deleted until it is left.
        drawIntoReads(cache, save, ({ state }) => state.isInvalidated);
        if (options.deletes) forgetOnceLeft(cache, options.deletes);
      };
      const page = { work, whenSent, whenAnswered, reasonOf: options.reasonOf };
      const { save, answer } = press(cache, sent, facts, page, options, isAsked);
      form?.took(save);
      setPressed(factsOf(save).id);
      return answer as Promise<Answered>;
    },
  );
  const start = (sent: Sent, pressOptions: PressOptions<Answered>): void => {
    // A form that closes is one save. Any other press counts, unless its button shows that it can't.
    if (form && !form.staysOpen && !form.hasMore() && isUnderWay(form.save)) return;
    // Its failure is in `error`.
    mutateAsync(sent, pressOptions).catch(() => {});
  };
  const mutate = useStableCallback((sent: Sent, goOn?: (answer?: Answered) => void) =>
    start(sent, { goOn }),
  );
  const mutateForAnswer = useStableCallback((sent: Sent, whenSaved: (answer: Answered) => void) =>
    start(sent, { whenSaved }),
  );
  const mutateAndOpen = useStableCallback((sent: Sent, open: (answer: Answered) => void) =>
    start(sent, { open }),
  );
  // What this form has not sent itself is no concern of it.
  const save = !form || form.save === last ? last : undefined;
  const failed = save?.state.status === 'error' ? save : undefined;
  return {
    mutate,
    mutateAndOpen,
    mutateForAnswer,
    mutateAsync,
    isPending: save?.state.status === 'pending',
    /** For its button: what was typed since can be sent too. */
    isBusy: save?.state.status === 'pending' && !form?.hasMore(),
    isSuccess: save?.state.status === 'success',
    error: failed?.state.error ?? null,
    /** What was sent last. */
    variables: save?.state.variables as Sent,
    /** Tries again what failed. */
    again: () => failed && repeat(cache, failed),
    /** Drops what failed. */
    reset: () => failed && dismiss(cache, failed),
    form,
    source,
    /** The last one, as long as it is on the list. */
    lastSave: save,
  };
}

/** What has failed is pressed again: that is the same save, not a second one. */
function takeFailed(
  cache: QueryClient,
  source: string,
  call: Call | undefined,
  isAsked: boolean,
  last: Save | undefined,
): Memory {
  const failed = savesFrom(cache, source).findLast((save) => {
    const { call: earlier } = factsOf(save);
    // Work without a call is the same if the same button starts it.
    const isSame = call && earlier ? isAgain(call, earlier) : call === earlier;
    // A text that saves itself goes on from the failure that its field shows, or that it replaces; the shell says the others.
    const isReplaced = isSetSince({ setSince: [...(call?.sets ?? [])] }, earlier?.sets);
    return save.state.status === 'error' && (isAsked ? isSame : save === last || isReplaced);
  });
  if (!failed) return {};
  dismiss(cache, failed);
  const { memory } = factsOf(failed);
  return isAsked ? memory : { ...memory, asked: [] };
}

const savesFrom = (cache: QueryClient, source: string): Save[] =>
  savesIn(cache).filter((save) => factsOf(save).source === source);

/** What waits for the network is not: it is safe, and the next press is one more. */
const isUnderWay = (save: Save | undefined): boolean =>
  save?.state.status === 'pending' && !hasWaited(save);

function idsKnownTo(cache: QueryClient, call: Call | undefined): string[] | undefined {
  const data = call?.listedIn && cache.getQueryData(call.listedIn.key);
  return data === undefined ? undefined : idsIn(listIn(data, call?.listedIn?.part));
}
