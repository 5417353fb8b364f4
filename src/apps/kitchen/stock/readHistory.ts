import { type HistoryPages, toHistoryPages } from './historyPages.ts';

/** About a thousand events, which are read sooner than a worker has started. */
const shortAnswer = 250_000;

/** Reads a long history beside the page, which would stand still for several frames. */
export async function readHistory(answer: Blob): Promise<HistoryPages> {
  if (answer.size <= shortAnswer) return toHistoryPages(answer);
  const worker = new Worker(new URL('./historyPages.worker.ts', import.meta.url), {
    type: 'module',
  });
  const history = await new Promise<HistoryPages | undefined>((resolve) => {
    worker.onmessage = ({ data }) => resolve(data);
    worker.onerror = () => resolve(undefined);
    worker.postMessage(answer);
  });
  worker.terminate();
  // A shell may allow no workers.
  return history ?? toHistoryPages(answer);
}
