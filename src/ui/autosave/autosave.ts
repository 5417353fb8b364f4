import { saysAll } from '#/api/lostAnswers.ts';
import { ChangedElsewhere, refuseToOverwrite } from '#/api/newest.ts';
import { rememberUser } from '#/api/tokens.ts';

export interface Autosaved<Draft> {
  /** What the text box shows. */
  draft: Draft;
  /** "waiting" is the pause after a change. */
  status: 'untouched' | 'waiting' | 'saving' | 'saved' | 'failed';
  /** The reason, while the status is "failed". */
  error?: unknown;
  savedAt?: number;
}

/** A draft, and the server's value when its changes began. */
export interface Unsaved<Draft> {
  draft: Draft;
  from: Draft;
  /** An earlier draft that was sent, and may have arrived. */
  sent?: Draft | undefined;
  /** Why only the user can send it: the error message about a change made elsewhere. */
  conflict?: Pick<ChangedElsewhere, 'message' | 'texts'> | undefined;
}

/**
 * Saves a draft after a pause in its changes, one save at a time. Nothing is sent as another user.
 * `unsaved` is what an earlier page didn't get to save.
 */
export function createAutosave<Draft>(
  stored: Draft,
  save: (draft: Draft, from: Draft) => Promise<unknown>,
  unsaved?: Unsaved<Draft>,
) {
  const isSameUser = rememberUser();
  const listeners = new Set<() => void>();
  let state: Autosaved<Draft> = unsaved
    ? restored(unsaved, stored)
    : { draft: stored, status: 'untouched' };
  /** The server's value as JSON; unknown after a failure, as only the response may have been lost. */
  let onServer = unsaved ? undefined : JSON.stringify(stored);
  let from = unsaved ? startOf(unsaved, stored) : stored;
  let sent = unsaved?.sent;
  let changes = 0;
  let pause: ReturnType<typeof setTimeout> | undefined;
  let lastTurn = Promise.resolve();

  const show = (next: Autosaved<Draft>) => {
    state = next;
    for (const tell of listeners) tell();
  };
  const isSaved = () => state.status === 'untouched' || state.status === 'saved';

  const send = async () => {
    const { draft } = state;
    const change = changes;
    const text = JSON.stringify(draft);
    let outcome: Autosaved<Draft>;
    try {
      if (!isSameUser()) throw new Error('You were signed out before that.');
      if (text !== onServer) {
        sent = draft;
        await save(draft, from);
      }
      sent = undefined;
      onServer = text;
      from = draft;
      outcome = { draft, status: 'saved', savedAt: Date.now() };
    } catch (error) {
      onServer = undefined;
      outcome = { draft, status: 'failed', error };
    }
    // Otherwise the save of the newer change decides what is shown.
    if (change === changes) show(outcome);
  };

  /** Ends the pause: the draft is sent when the previous save has ended. */
  const sendInTurn = () => {
    clearTimeout(pause);
    if (state.status !== 'waiting' && state.status !== 'failed') return;
    if (state.error instanceof ChangedElsewhere) return;
    show({ draft: state.draft, status: 'saving' });
    const change = changes;
    lastTurn = lastTurn.then(() => (change === changes ? send() : undefined));
  };

  return {
    state: () => state,
    unsaved(): Unsaved<Draft> | undefined {
      if (isSaved()) return undefined;
      const { draft, error } = state;
      if (!(error instanceof ChangedElsewhere)) return { draft, from, sent };
      return { draft, from, sent, conflict: { message: error.message, texts: error.texts } };
    },
    follow(tell: () => void) {
      listeners.add(tell);
      return () => listeners.delete(tell);
    },
    update(draft: Draft, delay: number) {
      changes += 1;
      clearTimeout(pause);
      pause = setTimeout(sendInTurn, delay);
      show({ draft, status: 'waiting' });
    },
    /** The user wants the draft saved, even if it overwrites a text from elsewhere. */
    retry() {
      if (state.status === 'failed') show({ draft: state.draft, status: 'waiting' });
      sendInTurn();
    },
    /** Saves now, including what is typed meanwhile, and resolves to whether all of it is on the server. */
    async flush(): Promise<boolean> {
      do {
        sendInTurn();
        await lastTurn;
      } while (state.status === 'waiting' || state.status === 'saving');
      return isSaved();
    },
    /** Receives the server's value, which never replaces a draft that is unsaved or `held`. */
    receive(value: Draft, held: boolean) {
      const text = JSON.stringify(value);
      if (text === onServer) return;
      const takes = isSaved() && !held;
      onServer = takes ? text : undefined;
      if (!takes) return;
      from = value;
      show({ ...state, draft: value });
    },
  };
}

/** What the server has from an earlier page is not a change from another device. */
function startOf<Draft>({ from, sent }: Unsaved<Draft>, stored: Draft): Draft {
  return sent !== undefined && saysAll({ draft: stored }, { draft: sent }) ? stored : from;
}

/** A single text that was changed elsewhere since waits for the user; of a record, `save` decides. */
function restored<Draft>(unsaved: Unsaved<Draft>, stored: Draft): Autosaved<Draft> {
  const { draft, conflict } = unsaved;
  try {
    if (conflict) throw new ChangedElsewhere(conflict.message, conflict.texts);
    if (typeof draft === 'string') refuseToOverwrite(startOf(unsaved, stored), draft, stored);
    return { draft, status: 'waiting' };
  } catch (error) {
    return { draft, status: 'failed', error };
  }
}
