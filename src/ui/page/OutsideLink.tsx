import type { ComponentPropsWithRef, MouseEvent } from 'react';
import { isOutsideLink } from '#/platform/addresses.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';

export interface OutsideLinkProps extends ComponentPropsWithRef<'a'> {
  /** An address that came from outside. */
  href: string;
}

/** A link out of the app. An address that is not of the web or for mail is only shown as text. */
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
    // The browser opens links best by itself; a shell has to be asked.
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
