import type { MutateOptions } from '@tanstack/react-query';
import { useRef } from 'react';
import { useWrite, type WriteOptions } from './appData.ts';

/** A write that is not sent again while it is under way. */
export function useSingleWrite<Sent = void, Answered = unknown>(
  request: (sent: Sent) => Promise<Answered>,
  options: WriteOptions<Sent, Answered>,
) {
  const { mutateAsync, ...write } = useWrite(request, options);
  // A button hears of `isPending` a moment late: a double click would send it twice.
  const isUnderWay = useRef(false);
  const mutate = (sent: Sent, outcome?: MutateOptions<Answered, Error, Sent>) => {
    if (isUnderWay.current) return;
    isUnderWay.current = true;
    const end = () => {
      isUnderWay.current = false;
    };
    mutateAsync(sent, outcome).then(end, end);
  };
  return { ...write, mutate };
}
