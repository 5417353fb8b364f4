/*
 * Ends a paged list with the control for its next page, and reports a failure of that page here so
 * that the loaded entries can stay.
 */
import type { UseInfiniteQueryResult } from '@tanstack/react-query';
import { Notice } from '#/ui/kit/Notice.tsx';
import { LoadMore } from '#/ui/page/LoadMore.tsx';

export function LoadEarlier({ read }: { read: UseInfiniteQueryResult<unknown> }) {
  return (
    <>
      {read.isFetchNextPageError && <Notice tone="error">Could not load earlier entries.</Notice>}
      <LoadMore read={read} loading="Loading earlier entries…">
        Load earlier entries
      </LoadMore>
    </>
  );
}
