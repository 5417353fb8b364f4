import {
  type MutationKey,
  type QueryClient,
  type QueryKey,
  useQueryClient,
} from '@tanstack/react-query';
import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import { randomId } from '#/platform/randomId.ts';
import { ApiError, errorText } from './ApiError.ts';
import { useIsShown } from './appData.ts';
import { type FailureView, messageOf } from './failureView.ts';
import {
  dropDeleted,
  forgetOnceLeft,
  listOfKeys,
  type ReadsOfSave,
  showSaved,
} from './readAgain.ts';
import { idsIn, listIn } from './recognition.ts';
import {
  currentOwner,
  dismiss,
  factsOf,
  type PageOfSave,
  press,
  repeat,
  type Save,
  unsaved,
  useListOfSaves,
} from './saves.ts';
import { type Call, isAgain, type Memory } from './senders.ts';

export interface SaveOptions<Sent = void, Answered = unknown> extends ReadsOfSave<Sent> {
  /** For something new: the key of the query whose data will list it. */
  madeIn?: QueryKey | undefined;
  /** The place of that list in the data, as for `listIn`, if the call doesn't say it. */
  part?: string | undefined;
  /** The form that it is sent from: a `useForm`. */
  form?: SavedForm | undefined;
  /** The name of the field that it is sent from, which shows its last save again after a reload. */
  source?: string | undefined;
  /** The name of the record that shows it while it is on its way: for `useChanges`. */
  drawnIn?: string | undefined;
  /** Saves with the same scope are sent one at a time and in order; by default those to the same path. */
  scope?: string | undefined;
  /** For code elsewhere that observes this kind of save. */
  mutationKey?: MutationKey | undefined;
  /** Puts the answer into the cache, before anything is refetched. */
  store?: ((answer: Answered, sent: Sent, cache: QueryClient) => void) | undefined;
  /** What the shell says if it fails and the screen is gone. */
  ifFailed?: string | ((sent: Sent) => string | undefined) | undefined;
  /** The text that was typed, which the shell then shows too. */
  textOf?: ((sent: Sent) => string | null | undefined) | undefined;
  /** Turns the server's error into the reason that is shown. */
  reasonOf?: ((refusal: ApiError) => string | undefined) | undefined;
  /** Called when it is done, even if its component is gone by then; a form's only if that still shows it. */
  onSaved?: ((sent: Sent, answer: Answered) => void) | undefined;
}

/** An app's own hook gives `changes` for all its saves. */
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
 * Something that the user saves: `callOf` describes what to send. It is pending until the visible screens
 * show the change, so that a dialog closes onto fresh data. Its failure is shown by `WriteFailure` or the
 * dialog that is given it, and by the shell as soon as neither is on view.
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

function usePresses<Sent, Answered>(
  whatOf: (sent: Sent) => { call?: Call; work?: () => Promise<unknown> },
  options: CompleteSaveOptions<Sent, Answered>,
) {
  const cache = useQueryClient();
  const [ownSource] = useState(randomId);
  // What is saved because the user was signed out is still theirs.
  const [owner] = useState(currentOwner);
  const [failureView] = useState<FailureView>({});
  const isShown = useIsShown();
  const latest = useRef({ whatOf, options });
  useLayoutEffect(() => {
    latest.current = { whatOf, options };
  });
  const { form } = options;
  const source = form?.source ?? options.source ?? ownSource;

  const [pressed, setPressed] = useState<Save>();
  const isOnList = () =>
    cache
      .getMutationCache()
      .getAll()
      .includes(pressed as Save);
  const last = (): Save | undefined => {
    if (isOnList()) return pressed;
    // What an earlier visit sent may still be on its way, or have failed in a field that is here again.
    return options.source ? unsavedFrom(cache, source).at(-1) : underWay(cache, source);
  };
  const state = useListOfSaves(() => last()?.state);

  /**
   * What was typed since, or sent after this save, keeps its form open. A form that was left is not closed:
   * another may be open.
   */
  const isOver = useCallback(
    (save: Save) => {
      const { form } = latest.current.options;
      if (!form) return true;
      const isLast = !form.hasMore() && [undefined, save].includes(underWay(cache, source));
      return isShown.current && (form.staysOpen || isLast);
    },
    [cache, source, isShown],
  );
  /** `isAsked` is false for a text that saves itself: that is no answer to a question of the last save. */
  const mutateAsync = useCallback(
    (sent: Sent, isAsked = true, whenSaved?: (answer: Answered) => void): Promise<Answered> => {
      const { whatOf, options } = latest.current;
      const { form, madeIn, part, changes, drawnIn, ifFailed, textOf, reasonOf } = options;
      const { call, work } = whatOf(sent);
      const facts = {
        owner,
        source,
        drawnIn,
        call,
        memory: {
          // Undefined if it isn't in the cache: the save then looks for itself.
          known: madeIn && knownIn(cache.getQueryData(madeIn), part ?? partOf(call)),
          ...(form ? form.take() : takeFailed(cache, source, call, isAsked)),
        },
        changes: listOfKeys(changes),
        message:
          (typeof ifFailed === 'function' ? ifFailed(sent) : ifFailed) ?? messageOf(failureView),
        text: textOf?.(sent) ?? undefined,
      };
      const page: PageOfSave = {
        work,
        reasonOf: (failure) =>
          reasonOf && failure instanceof ApiError
            ? (reasonOf(failure) ?? '')
            : errorText(failure, ''),
        whenAnswered: async (answer) => {
          const { store, deletes } = latest.current.options;
          store?.(answer as Answered, sent, cache);
          if (call?.by === 'remove') dropDeleted(cache, call.about, listOfKeys(changes));
          await showSaved(cache, latest.current.options, sent, save.options.scope?.id);
          if (isOver(save)) {
            latest.current.options.onSaved?.(sent, answer as Answered);
            if (isShown.current) whenSaved?.(answer as Answered);
          }
          if (deletes) forgetOnceLeft(cache, deletes);
        },
      };
      const { save, answer } = press(cache, sent, facts, page, options);
      form?.took(save);
      setPressed(save);
      return answer as Promise<Answered>;
    },
    [cache, owner, source, failureView, isShown, isOver],
  );
  /** Unlike `onSaved`, `whenSaved` is only called while the component is shown, and is as it was at the press. */
  const mutate = useCallback(
    (sent: Sent, whenSaved?: (answer: Answered) => void): void => {
      const { form } = latest.current.options;
      // A form that closes is one save. Any other press counts, unless its button shows that it can't.
      if (form && !form.staysOpen && !form.hasMore() && underWay(cache, source)) return;
      // Its failure is in `error`.
      mutateAsync(sent, true, whenSaved).catch(() => {});
    },
    [mutateAsync, cache, source],
  );
  const latestSave = last();
  const save = !form || form.save === latestSave ? latestSave : undefined;
  const failed = save?.state.status === 'error' ? save : undefined;
  return {
    mutate,
    mutateAsync,
    isPending: state?.status === 'pending',
    /** For its button: what was typed since can be sent too. */
    isBusy: state?.status === 'pending' && !form?.hasMore(),
    isSuccess: state?.status === 'success',
    error: failed?.state.error ?? null,
    /** What was sent last. */
    variables: state?.variables as Sent,
    /** Tries again what failed. */
    again: () => failed && repeat(cache, failed),
    /** Takes back what failed. */
    reset: () => {
      if (failed) dismiss(cache, failed);
      setPressed(undefined);
    },
    form,
    /** The last one, as long as it is on the list. */
    lastSave: save,
    failureView,
  };
}

/** What has failed is pressed again: that is the same save, not a second one. */
function takeFailed(
  cache: QueryClient,
  source: string,
  call: Call | undefined,
  isAsked: boolean,
): Memory {
  const failed = unsavedFrom(cache, source).findLast((save) => {
    const { call: earlier } = factsOf(save);
    // Work without a call is the same if the same button starts it.
    const isSame = call && earlier ? isAgain(call, earlier) : call === earlier;
    return save.state.status === 'error' && isSame;
  });
  if (!failed) return {};
  dismiss(cache, failed);
  const { memory } = factsOf(failed);
  return isAsked ? memory : { ...memory, told: [] };
}

const unsavedFrom = (cache: QueryClient, source: string): Save[] =>
  unsaved(cache).filter((save) => factsOf(save).source === source);

const underWay = (cache: QueryClient, source: string): Save | undefined =>
  unsavedFrom(cache, source).findLast(({ state }) => state.status === 'pending');

const partOf = (call: Call | undefined) =>
  (call?.sent as { listed?: { part?: string } } | undefined)?.listed?.part;

const knownIn = (cached: unknown, part: string | undefined) =>
  cached === undefined ? undefined : idsIn(listIn(cached, part));
