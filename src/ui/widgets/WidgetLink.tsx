import { Link, type LinkProps } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';

/**
 * A quick action that leads into the app, for `actions` of a `WidgetCard`. For one that acts
 * immediately, use a `Button` of the same variant and size.
 */
export function WidgetLink(props: LinkProps) {
  return (
    <Button asChild variant="link" size="sm">
      <Link {...props} />
    </Button>
  );
}
