import { ApiError } from '#/api/ApiError.ts';
import { forgetFailedSave, reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser } from '#/api/tokens.ts';

export interface AutosaveOptions<Payload, Answer> {
  submit: (payload: Payload) => Promise<Answer>;
  /** Receives each answer, also when the screen has gone away. */
  onSaved?: (answer: Answer) => void;
  /** The setting that a payload's field concerns, where two fields concern one. */
  fieldOf?: (field: string) => string;
  /** Shown when a failure brings no text of its own. */
  fallbackError: string;
}

export interface AutosaveState {
  status: 'idle' | 'saving' | 'saved' | 'error';
  error: string;
}

interface Entry<Payload> {
  payload: Payload;
  whenSaved: (() => void)[];
}

const savedShownFor = 2000;

/**
 * Sends payloads one at a time, in order. A failed one is held for `retry`, less what later ones
 * have saved since. Nothing is sent once another user has signed in.
 */
export function createAutosaveQueue<Payload extends object, Answer>(
  options: () => AutosaveOptions<Payload, Answer>,
  tell: (state: AutosaveState) => void,
) {
  const isSameUser = rememberUser();
  const waiting: Entry<Payload>[] = [];
  let sending: Entry<Payload> | undefined;
  let failed: Entry<Payload> | undefined;
  let error = '';
  let shown = true;
  let toIdle: ReturnType<typeof setTimeout> | undefined;

  const show = (status: AutosaveState['status']) => {
    clearTimeout(toIdle);
    if (!shown) return;
    tell({ status, error });
    if (status === 'saved') toIdle = setTimeout(show, savedShownFor, 'idle');
  };

  const add = (entry: Entry<Payload>) => {
    waiting.push(entry);
    show('saving');
    if (!sending) sendAll();
  };

  const sendAll = async () => {
    for (sending = waiting.shift(); sending; sending = waiting.shift()) {
      if (isSameUser()) await send(sending);
    }
    show(failed ? 'error' : 'saved');
  };

  const send = async (entry: Entry<Payload>) => {
    try {
      const answer = await options().submit(entry.payload);
      // An answer that can't be read is a failure too, and must not stop the queue.
      options().onSaved?.(answer);
    } catch (failure) {
      failed = failed ? merge(failed, entry) : entry;
      error = (failure instanceof ApiError && failure.detail) || options().fallbackError;
      if (!shown) tellShell(entry.payload, failure);
      return;
    }
    forgetFailedSave(keyOf(entry.payload));
    if (failed) failed = { ...failed, payload: without(failed.payload, entry.payload) };
    if (failed && Object.keys(failed.payload).length === 0) failed = undefined;
    if (!failed) error = '';
    if (shown) for (const step of entry.whenSaved) step();
  };

  const tellShell = (payload: Payload, failure: unknown) => {
    const { submit, onSaved, fallbackError: message } = options();
    const retry = () => submit(payload).then(onSaved);
    reportFailedSave({ message, key: keyOf(payload), error: failure, retry, isSameUser });
  };
  const keyOf = (payload: Payload) => `settings ${Object.keys(payload).sort()}`;

  /** Two failures become one payload, so that neither is lost; the later value of a setting wins. */
  const merge = (earlier: Entry<Payload>, later: Entry<Payload>): Entry<Payload> => ({
    payload: { ...without(earlier.payload, later.payload), ...later.payload },
    whenSaved: [...earlier.whenSaved, ...later.whenSaved],
  });

  /** What of a payload concerns other settings than a newer payload does. */
  const without = (payload: Payload, newer: Payload): Payload => {
    const { fieldOf = (field: string) => field } = options();
    const overwritten = new Set(Object.keys(newer).map(fieldOf));
    const left = Object.entries(payload).filter(([field]) => !overwritten.has(fieldOf(field)));
    return Object.fromEntries(left) as Payload;
  };

  return {
    /** Saves a payload, unless it is the one just before it; `whenSaved` runs while the screen is shown. */
    save(payload: Payload, whenSaved?: () => void) {
      const before = waiting.at(-1) ?? sending;
      if (JSON.stringify(before?.payload) === JSON.stringify(payload)) return;
      add({ payload, whenSaved: whenSaved ? [whenSaved] : [] });
    },
    /** Whether a value of the field is waiting or being sent. */
    pending(field: keyof Payload) {
      return [sending, ...waiting].some((entry) => entry?.payload[field] !== undefined);
    },
    retry() {
      // While something is being sent, it may hold newer values than the failed payload.
      if (!failed || sending) return;
      const entry = failed;
      failed = undefined;
      error = '';
      add(entry);
    },
    /** What is queued is still sent when its screen has gone away; the shell then shows a failure. */
    setShown(now: boolean) {
      shown = now;
      if (!now) clearTimeout(toIdle);
    },
  };
}
