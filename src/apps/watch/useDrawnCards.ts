import { useNavigationType } from 'react-router';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';

/** How many cards to draw: those near the view, but all after Back, for the browser to find its place. */
export function useDrawnCards(length: number, of: string) {
  const cameBack = useNavigationType() === 'POP';
  return useGrowingList(length, { of, reach: cameBack ? length : -1 });
}
