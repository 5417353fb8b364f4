import { createPortal } from 'react-dom';
import { failureWords, useFailurePlace } from '#/ui/frame/failurePlaces.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Failure, type FailureProps } from './Failure.tsx';

interface ReadFailureProps extends FailureProps {
  /** Nothing is known yet: it is said in the place of the contents. */
  isFirst?: boolean;
}

/**
 * Says what could not be read. It is said in the header, or at the top of the dialog, so that nothing there
 * moves, or is covered, just when it is pressed.
 */
export function ReadFailure({ isFirst = false, action, children }: ReadFailureProps) {
  const place = useFailurePlace();
  if (isFirst || !place) return <Failure action={action}>{children}</Failure>;
  const parts = [children].flat();
  const isText = parts.every((part) => typeof part === 'string');
  // Its button says that.
  const words = action && isText && parts.join('').replace(/(\.| and) try again\.$/i, '.');
  return createPortal(
    <span role="alert">
      <span className={failureWords}>{words || children}</span>{' '}
      {action && (
        <Button variant="link" size="sm" onClick={action.run}>
          {action.label}
        </Button>
      )}
    </span>,
    place,
  );
}
