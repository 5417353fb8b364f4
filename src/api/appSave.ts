import type { Call } from './senders.ts';
import { type CompleteSaveOptions, type SaveOptions, useSave } from './useSave.ts';

/** An app's own `useSave`, with what all its saves have in common. */
export const appSave =
  (common: CompleteSaveOptions<unknown>) =>
  <Sent = void, Answered = unknown>(
    callOf: (sent: Sent) => Call<Answered>,
    options?: SaveOptions<Sent, Answered>,
  ) =>
    useSave(callOf, { ...common, ...options });
