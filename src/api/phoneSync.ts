/** The background work on one phone service during one sign-in. Failures are ignored. */
export interface PhoneSync {
  /** Aborted by `end`: long-running work should check it after each `await`. */
  signal: AbortSignal;
  /**
   * Queues the work. Queueing work that is already waiting does nothing, so any number of calls during
   * a run lead to just one more run.
   */
  run(work: () => Promise<unknown>): void;
  /** Drops the waiting work; `last`, such as stopping the service, runs after the current run. */
  end(last?: () => Promise<unknown>): void;
}

// One queue per service, not per sync: the stop for one user must finish before the next user's set-up.
const queues = new WeakMap<object, Promise<unknown>>();

export function startPhoneSync(service: object): PhoneSync {
  const ending = new AbortController();
  const waiting = new Set<unknown>();
  const enqueue = (work: () => unknown) => {
    const before = queues.get(service) ?? Promise.resolve();
    queues.set(
      service,
      before.then(work).catch(() => {}),
    );
  };
  return {
    signal: ending.signal,
    run(work) {
      if (waiting.has(work)) return;
      waiting.add(work);
      enqueue(() => {
        waiting.delete(work);
        return ending.signal.aborted ? undefined : work();
      });
    },
    end(last) {
      ending.abort();
      if (last) enqueue(last);
    },
  };
}
