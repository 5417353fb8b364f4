import { createContext, type ReactNode, useContext, useState } from 'react';
import { createPortal } from 'react-dom';
import { Button } from '#/ui/kit/Button.tsx';
import { Failure, type FailureProps } from './Failure.tsx';
import styles from './ReadFailure.module.css';

interface ReadFailureProps extends FailureProps {
  /** Nothing is known yet: it is said in the place of the contents. */
  isFirst?: boolean;
}

/**
 * Says what could not be read. It is said in the header, or at the top of the dialog, so that nothing there
 * moves, or is covered, just when it is pressed.
 */
export function ReadFailure({ isFirst = false, action, children }: ReadFailureProps) {
  const place = useContext(PlaceInDialog) ?? document.getElementById(placeId);
  if (isFirst || !place) return <Failure action={action}>{children}</Failure>;
  return createPortal(
    <span role="alert">
      {children}{' '}
      {action && (
        <Button variant="link" size="sm" onClick={action.run}>
          {action.label}
        </Button>
      )}
    </span>,
    place,
  );
}

const placeId = 'read-failures';
const PlaceInDialog = createContext<HTMLElement | null>(null);

export const ReadFailuresPlace = () => <div ref={sayOnce} id={placeId} className={styles.place} />;

/** Goes around the contents of a dialog, in its frame: the header is behind it. */
export function ReadFailuresInDialog({ children }: { children: ReactNode }) {
  const [place, setPlace] = useState<HTMLElement | null>(null);
  return (
    <PlaceInDialog value={place}>
      {children}
      <div ref={setPlace} className={styles.inDialog} />
    </PlaceInDialog>
  );
}

/** Many rows may say the same. */
function sayOnce(place: HTMLElement | null) {
  if (!place) return;
  new MutationObserver(() => {
    const said = new Set<string>();
    for (const one of place.children) {
      one.toggleAttribute('hidden', said.has(one.textContent));
      said.add(one.textContent);
    }
  }).observe(place, { childList: true, characterData: true, subtree: true });
}
