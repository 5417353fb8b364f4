import { type HistoryPages, toHistoryPages } from './historyPages.ts';

/** About a thousand events, which are parsed faster than a worker starts. */
const shortAnswer = 250_000;

/** Parses a long history in a worker, since it would block the page for several frames. */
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
  // Some shells don't allow workers.
  return history ?? toHistoryPages(answer);
}
