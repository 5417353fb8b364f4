import { useNavigate } from 'react-router';
import { useIsShown } from '#/api/appData.ts';
import { titlePath, type WatchEntry } from './records.ts';

/** Opens a title that was just added. Doesn't navigate if the user has moved on. */
export function useOpenTitle(): (entry: WatchEntry) => void {
  const navigate = useNavigate();
  const isShown = useIsShown();
  return ({ id }) => {
    if (isShown.current) navigate(titlePath(id));
  };
}
