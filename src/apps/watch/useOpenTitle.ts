import { useNavigate } from 'react-router';
import { titlePath, type WatchEntry } from './records.ts';

/** Opens a title that was just added. */
export function useOpenTitle(): (entry: WatchEntry) => void {
  const navigate = useNavigate();
  return ({ id }) => navigate(titlePath(id));
}
