import { useNavigate } from 'react-router';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { feelingsPath } from '../paths.ts';

/** Returns to where the user came from: the phone's home screen, the previous page, or else Feelings. */
export function useCloseCheckIn(fromWidget: boolean): () => void {
  const navigate = useNavigate();
  const { navigation } = usePlatform();
  const toFeelings = () => navigate(feelingsPath, { replace: true });
  return () => {
    if (fromWidget && navigation.minimizeApp) navigation.minimizeApp().catch(toFeelings);
    // The router numbers its history entries, also across a reload.
    else if (window.history.state?.idx > 0) navigate(-1);
    else toFeelings();
  };
}
