import { useNavigate } from 'react-router';
import { usePlatform } from '#/platform/PlatformProvider.tsx';

/** The action that changes the server, if possible: the shell's own one, or else the server page. */
export function useChangeServer(): (() => void) | null {
  const { server } = usePlatform();
  const navigate = useNavigate();
  if (server.askShellToChange) return server.askShellToChange;
  return server.selectable ? () => navigate('/server') : null;
}
