import { Failure } from '#/ui/page/Failure.tsx';

/** A check-in that could not be loaded can still be closed. */
export function LoadFailure({ onClose, children }: { onClose: () => void; children: string }) {
  return <Failure action={{ label: 'Close', run: onClose }}>{children}</Failure>;
}
