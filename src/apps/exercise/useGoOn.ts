import { type NavigateOptions, useNavigate } from 'react-router';

/**
 * Returns a function that navigates after a write, unless the user has moved on meanwhile. Use `replace`
 * if the current page is no longer needed.
 */
export function useGoOn(): (to: string, options?: NavigateOptions) => void {
  const navigate = useNavigate();
  const here = window.location.pathname;
  return (to, options) => {
    if (window.location.pathname === here) navigate(to, options);
  };
}
