import { useEffect, useRef } from 'react';
import { type NavigateOptions, useLocation, useNavigate } from 'react-router';

/**
 * Returns a function that navigates after a save, unless the user has moved on meanwhile. If they come back
 * before the next page has opened, it navigates then. Use `replace` if this page is no longer needed.
 */
export function useGoOn(): (to: string, options?: NavigateOptions) => void {
  const navigate = useNavigate();
  const { pathname: here } = useLocation();
  const goal = useRef<[string, NavigateOptions?]>(undefined);
  const go = () => {
    if (!goal.current || window.location.pathname !== here) return;
    const [to, options] = goal.current;
    goal.current = undefined;
    void navigate(to, options);
  };
  useEffect(go);
  return (to, options) => {
    goal.current = [to, options];
    go();
  };
}
