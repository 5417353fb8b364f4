import { useLocation, useNavigate } from 'react-router';
import { journalPath } from './paths.ts';

/** Leaves a page whose record is gone. Doesn't navigate if the user has moved on. */
export function useLeaveForJournal(): () => void {
  const navigate = useNavigate();
  const { pathname } = useLocation();
  return () => {
    if (window.location.pathname === pathname) navigate(journalPath, { replace: true });
  };
}
