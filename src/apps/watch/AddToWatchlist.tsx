/*
 * Offers a button that imports a found title and then opens the page of the id that comes back. A
 * title without a source can't be imported, so pressing does nothing.
 */
import { useNavigate } from 'react-router';
import { isSame } from '#/api/isSame.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { type useImportTitle, useNewTitles } from './client.ts';
import { titlePath, type WatchTitle } from './records.ts';

interface AddToWatchlistProps {
  title: WatchTitle;
  adding: ReturnType<typeof useImportTitle>;
}

/** A title is added once: until that is answered, no screen offers it again. */
export function AddToWatchlist({ title, adding }: AddToWatchlistProps) {
  const navigate = useNavigate();
  // Taken from the shared list of new titles rather than from `adding`, so a second button for the
  // same source is busy too.
  const isBeingAdded = useNewTitles().some(({ source }) => isSame(source, title.source));
  return (
    <Button
      size="sm"
      variant="ghost"
      busy={isBeingAdded}
      onClick={() =>
        title.source && adding.mutateAndOpen(title, ({ id }) => navigate(titlePath(id)))
      }
    >
      Add to watchlist
    </Button>
  );
}
