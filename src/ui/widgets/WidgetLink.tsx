import { Link, type LinkProps } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';

/**
 * A quick action that leads into the app: `actions` of a `WidgetCard`. One that acts on the spot is a
 * `Button` of the same variant and size.
 */
export function WidgetLink(props: LinkProps) {
  return (
    <Button asChild variant="link" size="sm">
      <Link {...props} />
    </Button>
  );
}
