/*
 * Parses a posted history off the page's thread. Failures go to `reportError`, whose error event
 * makes `readHistory` parse it itself.
 */
import { toHistoryPages } from './historyPages.ts';

addEventListener('message', ({ data }: MessageEvent<Blob>) =>
  toHistoryPages(data).then(
    (history) => postMessage(history, { transfer: history.pages }),
    reportError,
  ),
);
