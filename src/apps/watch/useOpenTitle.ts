import { useNavigate } from 'react-router';
import { useIsShown } from '#/api/appData.ts';
import { titlePath, type WatchEntry } from './records.ts';

/** Leads to a title that was just added, unless the user has gone elsewhere meanwhile. */
export function useOpenTitle(): (entry: WatchEntry) => void {
  const navigate = useNavigate();
  const isShown = useIsShown();
  return ({ id }) => {
    if (isShown.current) navigate(titlePath(id));
  };
}
