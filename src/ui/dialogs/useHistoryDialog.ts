import { useCallback, useLayoutEffect, useRef } from 'react';
import { useLocation, useNavigate } from 'react-router';

/** The keys of the entries that hold an open dialog. */
const dialogEntries = new Set<string>();

/** Whether Back closes a dialog already, by leaving the entry on view. */
export const isDialogEntry = (): boolean => dialogEntries.has(window.history.state?.key);

/**
 * Which dialog of a page is open, kept in the history, so that Back closes it: `member` of the
 * navigation state holds its name. A link from elsewhere opens it the same way.
 */
export function useHistoryDialog(member: string) {
  const location = useLocation();
  const navigate = useNavigate();
  const shown: unknown = location.state?.[member];
  const onView = useRef('');

  useLayoutEffect(() => {
    if (shown) {
      onView.current = location.key;
      dialogEntries.add(location.key);
    }
    return () => {
      onView.current = '';
      dialogEntries.delete(location.key);
    };
  }, [shown, location.key]);

  const show = useCallback(
    (name: string) =>
      navigate(
        { pathname: location.pathname, search: location.search, hash: location.hash },
        { state: { ...location.state, [member]: name }, preventScrollReset: true },
      ),
    [navigate, location, member],
  );
  const close = useCallback(() => {
    // One step back, and only from the dialog itself: the user may have left it while it was saving.
    if (onView.current !== location.key) return;
    onView.current = '';
    navigate(-1);
  }, [navigate, location.key]);

  return { shown, show, close };
}
