import { type NavigateOptions, useNavigate } from 'react-router';

/**
 * Goes to where a write leads, unless the user has gone elsewhere while it was under way; with
 * `replace` where the page is done with.
 */
export function useGoOn(): (to: string, options?: NavigateOptions) => void {
  const navigate = useNavigate();
  const here = window.location.pathname;
  return (to, options) => {
    if (window.location.pathname === here) navigate(to, options);
  };
}
