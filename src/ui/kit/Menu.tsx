import { cloneElement, type ReactElement, type ReactNode, useState } from 'react';
import { Link } from 'react-router';
import { classes } from './classes.ts';
import styles from './Menu.module.css';
import { Base, FetchFailure, fetchBase, type MenuContent, MenuPopup } from './menuBase.tsx';
import { takeFocus } from './whenDrawn.ts';

export interface MenuProps extends MenuContent {
  /** The button that opens the menu. */
  trigger: ReactElement<MenuTriggerProps>;
  onOpenChange?: (open: boolean) => void;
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
    if (result === 'opened') props.onOpenChange?.(true);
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

function OpenedMenu({ trigger, onOpenChange, ...popup }: MenuProps) {
  return (
    <Base.Root defaultOpen onOpenChange={(open) => onOpenChange?.(open)}>
      <Base.Trigger ref={takeFocus} render={trigger} />
      <MenuPopup {...popup} />
    </Base.Root>
  );
}

export interface MenuItemProps {
  onSelect: () => void;
  disabled?: boolean;
  /** The action destroys something. */
  danger?: boolean;
  /** For what is pressed several times, or seen in the menu itself. */
  keepOpen?: boolean;
  /** The name of an item that shows only a sign. */
  label?: string;
  icon?: ReactNode;
  /** At the right: the present value, or what the action does. */
  hint?: ReactNode;
  children: ReactNode;
}

export function MenuItem({
  onSelect,
  disabled,
  danger,
  keepOpen,
  label,
  icon,
  hint,
  children,
}: MenuItemProps) {
  return (
    <Base.Item
      className={classes(styles.item, danger && styles.danger)}
      disabled={disabled ?? false}
      closeOnClick={!keepOpen}
      aria-label={label}
      onClick={() => onSelect()}
    >
      {icon}
      {children}
      {hint != null && <span className={styles.hint}>{hint}</span>}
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

/** An item that is a link of the caller's, such as one out of the app. */
export function MenuAnchor({ link, children }: { link: ReactElement; children: ReactNode }) {
  return (
    <Base.LinkItem className={styles.item} closeOnClick render={link}>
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
  /** Where the button shows the choice itself. */
  closes?: boolean;
}

/** A few options of which one holds; the menu stays open, so that the choice can be seen. */
export function MenuChoices<Value extends string>({
  label,
  value,
  onChange,
  options,
  closes = false,
}: MenuChoicesProps<Value>) {
  return (
    <Base.RadioGroup aria-label={label} value={value} onValueChange={onChange}>
      {options.map((option) => (
        <Base.RadioItem
          key={option.value}
          value={option.value}
          className={styles.item}
          closeOnClick={closes}
        >
          {option.icon}
          {option.label}
          <Base.RadioItemIndicator className={styles.check}>✓</Base.RadioItemIndicator>
        </Base.RadioItem>
      ))}
    </Base.RadioGroup>
  );
}
