import type { ComponentPropsWithRef, MouseEvent } from 'react';
import { isOutsideLink } from '#/platform/addresses.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';

export interface OutsideLinkProps extends ComponentPropsWithRef<'a'> {
  /** A URL from outside the app. */
  href: string;
}

/** A link out of the app. Anything but a web or mail address is only shown as text. */
export function OutsideLink({
  href,
  children = href,
  className,
  onClick,
  ...rest
}: OutsideLinkProps) {
  const { info, navigation } = usePlatform();
  if (!isOutsideLink(href)) return <span className={className}>{children}</span>;

  const open = (event: MouseEvent<HTMLAnchorElement>) => {
    onClick?.(event);
    // The browser opens links best by itself; a shell has to be asked to.
    if (info.shell === 'web' || event.defaultPrevented) return;
    event.preventDefault();
    navigation.openExternal(href);
  };
  return (
    <a
      {...rest}
      className={className}
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      onClick={open}
    >
      {children}
    </a>
  );
}
