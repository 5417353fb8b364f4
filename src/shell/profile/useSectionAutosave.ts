import { useEffect, useRef } from 'react';
import type { AutosaveOptions } from '#/ui/autosave/autosaveQueue.ts';
import { useAutosaveQueue } from '#/ui/autosave/useAutosaveQueue.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';

interface SectionAutosaveOptions<Payload, Answer> extends AutosaveOptions<Payload, Answer> {
  /** A save has failed after the section has gone. */
  onLost?: () => void;
}

/**
 * The queue of a section that saves itself. What failed is tried once more when the section is
 * left; should that fail too, the shell's notice says so in the section's place.
 */
export function useSectionAutosave<Payload extends object, Answer>({
  onLost,
  ...options
}: SectionAutosaveOptions<Payload, Answer>) {
  const gone = useRef(false);
  useEffect(() => {
    gone.current = false;
    return () => {
      gone.current = true;
    };
  }, []);

  const queue = useAutosaveQueue({
    ...options,
    submit: (payload: Payload) =>
      options.submit(payload).catch((failure: unknown) => {
        if (gone.current) onLost?.();
        throw failure;
      }),
  });
  useSaveOnLeaving(queue.retry);
  return queue;
}
