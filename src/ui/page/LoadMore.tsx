import type { UseInfiniteQueryResult } from '@tanstack/react-query';
import { Button } from '#/ui/kit/Button.tsx';
import { ListEnd } from './ListEnd.tsx';
import styles from './LoadMore.module.css';

export interface LoadMoreProps {
  /** The infinite query of the list. */
  read: UseInfiniteQueryResult<unknown>;
  /** "Loading earlier entries…" */
  loading: string;
  /** "Load earlier entries" */
  children: string;
}

/** Loads the next page when the end of the list comes near. After a failure, only the button does. */
export function LoadMore({ read, loading, children }: LoadMoreProps) {
  const { hasNextPage, isFetching, isFetchingNextPage, isError } = read;
  if (!hasNextPage && !isFetchingNextPage) return null;
  const load = () => void read.fetchNextPage();
  return (
    <div className={styles.more}>
      {!isFetching && !isError && <ListEnd key={read.dataUpdatedAt} within="200px" onNear={load} />}
      <Button variant="ghost" size="sm" busy={isFetchingNextPage} onClick={load}>
        {isFetchingNextPage ? loading : children}
      </Button>
    </div>
  );
}
