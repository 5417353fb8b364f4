import type { MouseEvent } from 'react';
import { useNavigate } from 'react-router';

/** Follows a plain `<a>` inside the app: a thousand of the router's links take too long to render. */
export function useFollowLink() {
  const navigate = useNavigate();
  return (event: MouseEvent<HTMLAnchorElement>) => {
    if (event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return;
    event.preventDefault();
    navigate(event.currentTarget.pathname);
  };
}
