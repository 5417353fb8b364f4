import { createPortal } from 'react-dom';
import { Button } from '#/ui/kit/Button.tsx';
import { Failure, type FailureProps } from './Failure.tsx';
import styles from './ReadFailure.module.css';

interface ReadFailureProps extends FailureProps {
  /** Nothing is known yet: it is said in the place of the contents. */
  isFirst?: boolean;
}

/**
 * Says what could not be read. It is said in the header, so that nothing on the page moves, or is covered, just
 * when it is pressed.
 */
export function ReadFailure({ isFirst = false, action, children }: ReadFailureProps) {
  const place = document.getElementById(placeId);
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

export const ReadFailuresPlace = () => <div id={placeId} className={styles.place} />;

const placeId = 'read-failures';
