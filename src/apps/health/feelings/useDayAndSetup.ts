import { useFeelingsDay, useFeelingsSetup } from './client.ts';

/** A day and the set-up, as one query for `Loaded`. */
export function useDayAndSetup(date: string) {
  const day = useFeelingsDay(date);
  const setup = useFeelingsSetup();
  const reads = [day, setup];
  return {
    data: day.data && setup.data && { day: day.data, setup: setup.data },
    isError: reads.some((read) => read.isError),
    refetch: () => Promise.all(reads.map((read) => read.refetch())),
  };
}
