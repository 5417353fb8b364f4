import { ApiError } from '#/api/ApiError.ts';
import { forgetFailedSave, reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser } from '#/api/tokens.ts';

export interface AutosaveOptions<Payload, Answer> {
  submit: (payload: Payload) => Promise<Answer>;
  /** Receives every response, even after the screen has closed. */
  onSaved?: (answer: Answer) => void;
  /** The setting that a payload's field belongs to, if two fields change the same setting. */
  fieldOf?: (field: string) => string;
  /** Shown if an error has no text of its own. */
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
 * Sends payloads one at a time, in order. A failed one is kept for `retry`, without the settings that
 * later ones have saved. Nothing is sent once another user has signed in.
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
      // A response that can't be processed is a failure too, and must not stop the queue.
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

  /** Combines two failures into one payload, so that neither is lost; the later value of a setting wins. */
  const merge = (earlier: Entry<Payload>, later: Entry<Payload>): Entry<Payload> => ({
    payload: { ...without(earlier.payload, later.payload), ...later.payload },
    whenSaved: [...earlier.whenSaved, ...later.whenSaved],
  });

  /** The part of a payload whose settings a newer payload doesn't change. */
  const without = (payload: Payload, newer: Payload): Payload => {
    const { fieldOf = (field: string) => field } = options();
    const overwritten = new Set(Object.keys(newer).map(fieldOf));
    const left = Object.entries(payload).filter(([field]) => !overwritten.has(fieldOf(field)));
    return Object.fromEntries(left) as Payload;
  };

  return {
    /**
     * Saves a payload, unless it equals the previous one; `whenSaved` is called only while the screen
     * is open.
     */
    save(payload: Payload, whenSaved?: () => void) {
      const before = waiting.at(-1) ?? sending;
      if (JSON.stringify(before?.payload) === JSON.stringify(payload)) return;
      add({ payload, whenSaved: whenSaved ? [whenSaved] : [] });
    },
    /** Whether a value of the field is queued or being sent. */
    pending(field: keyof Payload) {
      return [sending, ...waiting].some((entry) => entry?.payload[field] !== undefined);
    },
    retry() {
      // A payload being sent may have newer values than the failed one.
      if (!failed || sending) return;
      const entry = failed;
      failed = undefined;
      error = '';
      add(entry);
    },
    /** After the screen has closed, the queue is still sent; the shell then shows failures. */
    setShown(now: boolean) {
      shown = now;
      if (!now) clearTimeout(toIdle);
    },
  };
}
