/** A clock for tests. It advances by a millisecond with each call, so that timestamps always increase. */
export function testClock(start: string) {
  let time = Date.parse(start);
  let longWaits: { until: number; end: () => void }[] = [];
  let held: { after: number; released: Promise<void> } | undefined;
  return {
    now: () => new Date(time++),
    pass: (seconds: number) => {
      time += seconds * 1000;
      for (const { until, end } of longWaits) if (until <= time) end();
      longWaits = longWaits.filter(({ until }) => until > time);
    },
    /** A short wait ends at once. One of ten seconds or more only ends by `pass`. */
    wait: async (ms: number) => {
      await new Promise<void>((end) => {
        if (ms < 10_000) setImmediate(end);
        else longWaits.push({ until: time + ms, end });
      });
      if (held && held.after-- <= 0) await held.released;
    },
    /** Pauses the server's own work, such as a reply, after this many waits. Returns a way to resume it. */
    hold: (after = 0) => {
      const { promise, release } = gate();
      held = { after, released: promise };
      return release;
    },
  };
}

function gate() {
  let release = () => {};
  const promise = new Promise<void>((resolve) => {
    release = resolve;
  });
  return { promise, release };
}
