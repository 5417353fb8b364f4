import { useIsShown } from '#/api/appData.ts';
import type { AutosaveOptions } from '#/ui/autosave/autosaveQueue.ts';
import { useAutosaveQueue } from '#/ui/autosave/useAutosaveQueue.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';

interface SectionAutosaveOptions<Payload, Answer> extends AutosaveOptions<Payload, Answer> {
  /** Called when a save fails after the section was left. */
  onLost?: () => void;
}

/**
 * The queue of a section that saves automatically. A failed save is retried once when the section is
 * left; if that fails too, the shell shows the failure.
 */
export function useSectionAutosave<Payload extends object, Answer>({
  onLost,
  ...options
}: SectionAutosaveOptions<Payload, Answer>) {
  const isShown = useIsShown();
  const queue = useAutosaveQueue({
    ...options,
    submit: (payload: Payload) =>
      options.submit(payload).catch((failure: unknown) => {
        if (!isShown.current) onLost?.();
        throw failure;
      }),
  });
  useSaveOnLeaving(queue.retry);
  return queue;
}
