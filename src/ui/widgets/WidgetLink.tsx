import { Link, type LinkProps } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';
import { useIsHere } from '#/ui/page/lazyScreen.tsx';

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

/** The same for a link to a text field: it waits for the code of that `page`, as `useIsHere` says. */
export function WidgetFieldLink({
  page,
  ...link
}: LinkProps & { page: Parameters<typeof useIsHere>[0] }) {
  // On a touch screen, the field doesn't have the focus.
  const canOpen = useIsHere(page) || hasTouchScreen();
  return (
    <WidgetLink
      {...link}
      aria-disabled={!canOpen || undefined}
      onClick={(event) => canOpen || event.preventDefault()}
    />
  );
}
