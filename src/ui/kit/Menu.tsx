import type { Menu as BaseMenu } from '@base-ui/react/menu';
import { cloneElement, type ReactElement, type ReactNode, useState } from 'react';
import { Link } from 'react-router';
import { classes } from './classes.ts';
import { fetchWhenIdle } from './idleFetches.ts';
import styles from './Menu.module.css';
import { Notice } from './Notice.tsx';

/** What menus are made of. It is large and no first screen shows an open menu: it comes when idle. */
let Base: typeof BaseMenu;

const fetchBase = async () => {
  Base ??= (await import('@base-ui/react/menu')).Menu;
};
fetchWhenIdle(fetchBase);

export interface MenuProps {
  /** The button that opens the menu. */
  trigger: ReactElement<MenuTriggerProps>;
  align?: 'start' | 'center' | 'end';
  side?: 'top' | 'bottom' | 'left' | 'right';
  className?: string | undefined;
  /** `MenuItem`s, `MenuLink`s, `MenuChoices` and `MenuRule`s. */
  children: ReactNode;
}

interface MenuTriggerProps {
  'aria-haspopup'?: 'menu';
  'aria-expanded'?: boolean;
  onClick?: () => void;
}

/**
 * A list of actions behind a button, by pointer, touch and keyboard. Until the first press it is
 * nothing but its button, so that each row of a long list can have one.
 */
export function Menu(props: MenuProps) {
  const [state, setState] = useState<'unopened' | 'opened' | 'failed'>('unopened');
  if (state === 'opened') return <OpenedMenu {...props} />;
  const open = async () => {
    setState('unopened');
    const result = await fetchBase().then(
      () => 'opened' as const,
      () => 'failed' as const,
    );
    setState(result);
  };
  return (
    <>
      {cloneElement(props.trigger, {
        'aria-haspopup': 'menu',
        'aria-expanded': false,
        onClick: open,
      })}
      {state === 'failed' && <FetchFailure onClose={() => setState('unopened')} />}
    </>
  );
}

/** Over the page, and gone as a menu would be: by Escape or a press elsewhere. */
function FetchFailure({ onClose }: { onClose: () => void }) {
  return (
    <Notice
      ref={(notice) => notice?.showPopover()}
      popover="auto"
      tone="error"
      className={styles.failure}
      onToggle={(event) => event.newState === 'closed' && onClose()}
    >
      Could not open this menu. Try again.
    </Notice>
  );
}

function OpenedMenu({ trigger, align = 'end', side = 'bottom', className, children }: MenuProps) {
  return (
    <Base.Root defaultOpen>
      <Base.Trigger ref={takeFocus} render={trigger} />
      <Base.Portal>
        <Base.Positioner
          className={styles.positioner}
          align={align}
          side={side}
          sideOffset={4}
          collisionPadding={8}
        >
          <Base.Popup className={classes(styles.menu, className)}>{children}</Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  );
}

/** From the button it replaces: a dialog opened by the menu gives the focus back to where it was. */
function takeFocus(trigger: HTMLElement | null): void {
  trigger?.focus({ preventScroll: true });
}

export interface MenuItemProps {
  onSelect: () => void;
  disabled?: boolean;
  /** The action destroys something. */
  danger?: boolean;
  icon?: ReactNode;
  children: ReactNode;
}

export function MenuItem({ onSelect, disabled, danger, icon, children }: MenuItemProps) {
  return (
    <Base.Item
      className={classes(styles.item, danger && styles.danger)}
      disabled={disabled ?? false}
      onClick={() => onSelect()}
    >
      {icon}
      {children}
    </Base.Item>
  );
}

export interface MenuLinkProps {
  to: string;
  state?: unknown;
  icon?: ReactNode;
  children: ReactNode;
}

export function MenuLink({ to, state, icon, children }: MenuLinkProps) {
  return (
    <Base.LinkItem className={styles.item} closeOnClick render={<Link to={to} state={state} />}>
      {icon}
      {children}
    </Base.LinkItem>
  );
}

export function MenuRule() {
  return <Base.Separator className={styles.rule} />;
}

export interface MenuChoicesProps<Value extends string> {
  /** What is chosen, for assistive technology. */
  label: string;
  value: Value;
  onChange: (value: Value) => void;
  options: readonly { value: Value; label: string; icon?: ReactNode }[];
}

/** A few options of which one holds; the menu stays open, so that the choice can be seen. */
export function MenuChoices<Value extends string>({
  label,
  value,
  onChange,
  options,
}: MenuChoicesProps<Value>) {
  return (
    <Base.RadioGroup aria-label={label} value={value} onValueChange={onChange}>
      {options.map((option) => (
        <Base.RadioItem key={option.value} value={option.value} className={styles.item}>
          {option.icon}
          {option.label}
          <Base.RadioItemIndicator className={styles.check}>✓</Base.RadioItemIndicator>
        </Base.RadioItem>
      ))}
    </Base.RadioGroup>
  );
}
