import { useLocation, useNavigate } from 'react-router';
import { journalPath } from './paths.ts';

/** The way off a page whose record is gone. A user who has gone elsewhere meanwhile stays there. */
export function useLeaveForJournal(): () => void {
  const navigate = useNavigate();
  const { pathname } = useLocation();
  return () => {
    if (window.location.pathname === pathname) navigate(journalPath, { replace: true });
  };
}
