import { useEffect, useRef } from 'react';
import { errorText } from '#/api/ApiError.ts';
import type { AutosaveOptions } from '#/ui/autosave/autosaveQueue.ts';
import { useAutosaveQueue } from '#/ui/autosave/useAutosaveQueue.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useToast } from '#/ui/page/ToastProvider.tsx';

interface SectionAutosaveOptions<Payload, Answer> extends AutosaveOptions<Payload, Answer> {
  /** The section has gone, and with it the way to try again. */
  onLost?: () => void;
}

/**
 * The queue of a section that saves itself. What failed is tried once more when the section is
 * left; should that fail too, the page's notice says so in the section's place.
 */
export function useSectionAutosave<Payload extends object, Answer>({
  onLost,
  ...options
}: SectionAutosaveOptions<Payload, Answer>) {
  const notify = useToast();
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
        if (gone.current) {
          notify(errorText(failure, options.fallbackError));
          onLost?.();
        }
        throw failure;
      }),
  });
  useSaveOnLeaving(queue.retry);
  return queue;
}
