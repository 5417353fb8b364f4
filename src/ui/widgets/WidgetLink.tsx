import { Link, type LinkProps } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';

/** A quick action of a widget that leads into its app: `actions` of a `WidgetCard`. */
export function WidgetLink(props: LinkProps) {
  return (
    <Button asChild variant="ghost" size="sm">
      <Link {...props} />
    </Button>
  );
}
