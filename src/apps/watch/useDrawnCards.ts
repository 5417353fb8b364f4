import { useNavigationType } from 'react-router';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';

/** How many cards to render: those near the view, but all after Back, so that the browser can scroll back. */
export function useDrawnCards(length: number, of: string) {
  const cameBack = useNavigationType() === 'POP';
  return useGrowingList(length, { of, reach: cameBack ? length : -1 });
}
