/** The work on one phone service, from the start of a sign-in to its end. It fails in silence. */
export interface PhoneSync {
  /** Aborted by `end`: a long piece of work looks at it after each wait. */
  signal: AbortSignal;
  /**
   * Runs after all that was asked before. Asking for work that is still waiting adds nothing, so
   * any number of calls during a run lead to one more.
   */
  run(work: () => Promise<unknown>): void;
  /** Drops what is waiting; `last`, such as stopping the service, follows the run under way. */
  end(last?: () => Promise<unknown>): void;
}

// By service and not by sync: the stop for one user must not overtake the set-up for the next.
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
