import { useCallback, useLayoutEffect, useRef } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useDialogEntry } from './dialogEntries.ts';

/**
 * Which dialog of a page is open, kept in the history so that Back closes it: `member` of the
 * navigation state holds its name. A link from elsewhere opens it in the same way.
 */
export function useHistoryDialog(member: string) {
  const location = useLocation();
  const navigate = useNavigate();
  const shown: unknown = location.state?.[member];
  const onView = useRef('');

  useDialogEntry(Boolean(shown));
  useLayoutEffect(() => {
    if (shown) onView.current = location.key;
    return () => {
      onView.current = '';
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
    // Only one step back, and only from the dialog itself: the user may have left it while it was
    // saving.
    if (onView.current !== location.key) return;
    onView.current = '';
    navigate(-1);
  }, [navigate, location.key]);

  return { shown, show, close };
}
