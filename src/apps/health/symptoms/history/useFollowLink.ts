import type { MouseEvent } from 'react';
import { useNavigate } from 'react-router';

/** The press of a plain `<a>` into the app: a thousand of the router's links take too long to draw. */
export function useFollowLink() {
  const navigate = useNavigate();
  return (event: MouseEvent<HTMLAnchorElement>) => {
    if (event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return;
    event.preventDefault();
    navigate(event.currentTarget.pathname);
  };
}
