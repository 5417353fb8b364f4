import { useNavigate } from 'react-router';
import { clearTokens } from '#/api/tokens.ts';

/** Gives the action that signs the user out here; everything read for them goes with the tokens. */
export function useSignOut(): () => void {
  const navigate = useNavigate();
  return () => {
    clearTokens();
    navigate('/login');
  };
}
