import { useCallback, useRef } from 'react';
import { useLocation, useNavigate } from 'react-router';

/**
 * Which dialog of a page is open, kept in the history, so that Back closes it: `member` of the
 * navigation state holds its name. A link from elsewhere opens it the same way.
 */
export function useHistoryDialog(member: string) {
  const location = useLocation();
  const navigate = useNavigate();
  const shown: unknown = location.state?.[member];
  const leaving = useRef('');

  const show = useCallback(
    (name: string) =>
      navigate(
        { pathname: location.pathname, search: location.search, hash: location.hash },
        { state: { ...location.state, [member]: name }, preventScrollReset: true },
      ),
    [navigate, location, member],
  );
  const close = useCallback(() => {
    // The step back takes a moment: a second wish to close must not take another one.
    if (leaving.current === location.key) return;
    leaving.current = location.key;
    navigate(-1);
  }, [navigate, location.key]);

  return { shown, show, close };
}
