import type { Menu as BaseMenu } from '@base-ui/react/menu';
import {
  cloneElement,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Link } from 'react-router';
import { useIsBusy, type Work } from '#/api/waiting.ts';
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
  onClick?: (press: MouseEvent) => void;
}

/**
 * A list of actions behind a button, for pointer, touch and keyboard. Only the button is rendered until
 * it is first pressed, so that every row of a long list can have a menu.
 */
export function Menu(props: MenuProps) {
  const [state, setState] = useState<'unopened' | 'opened' | 'failed'>('unopened');
  const [byKey, setByKey] = useState(false);
  if (state === 'opened') return <OpenedMenu {...props} byKey={byKey} />;
  const open = async ({ detail: clicks }: MouseEvent) => {
    setByKey(clicks === 0);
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

function OpenedMenu({ trigger, byKey, onOpenChange, ...popup }: MenuProps & { byKey: boolean }) {
  const button = useRef<HTMLButtonElement>(null);
  const actions = useRef<BaseMenu.Root.Actions>(null);
  const isToPress = useRef(byKey);
  useLayoutEffect(() => takeFocus(button.current), []);
  useEffect(() => {
    // Opened by a key, a menu begins at its first entry. Only a press on the library's own button tells it so.
    if (isToPress.current) button.current?.click();
    isToPress.current = false;
    // Otherwise Back would leave a menu of the shell open above the previous page.
    const close = () => actions.current?.close();
    window.addEventListener('popstate', close);
    return () => window.removeEventListener('popstate', close);
  }, []);
  return (
    <Base.Root
      actionsRef={actions}
      defaultOpen={!byKey}
      onOpenChange={(open) => onOpenChange?.(open)}
    >
      <Base.Trigger ref={button} render={trigger} />
      <MenuPopup {...popup} />
    </Base.Root>
  );
}

export interface MenuItemProps {
  onSelect: () => void;
  disabled?: boolean;
  /** Its work: it can't be chosen while that is in progress. */
  busy?: Work;
  /** The action destroys something. */
  danger?: boolean;
  /** For actions that are pressed several times, or whose effect is visible in the menu. */
  keepOpen?: boolean;
  /** The accessible name of an item that shows only a symbol. */
  label?: string;
  icon?: ReactNode;
  /** On the right: the current value, or what the action does. */
  hint?: ReactNode;
  children: ReactNode;
}

export function MenuItem({
  onSelect,
  disabled,
  busy,
  danger,
  keepOpen,
  label,
  icon,
  hint,
  children,
}: MenuItemProps) {
  const isBlocked = useIsBusy(busy, disabled);
  return (
    <Base.Item
      className={classes(styles.item, danger && styles.danger)}
      disabled={isBlocked}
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
  icon?: ReactNode;
  children: ReactNode;
}

export function MenuLink({ to, icon, children }: MenuLinkProps) {
  return (
    <Base.LinkItem className={styles.item} closeOnClick render={<Link to={to} />}>
      {icon}
      {children}
    </Base.LinkItem>
  );
}

/** An item that is the caller's own link, such as an external one. */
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
  /** Closes the menu after a choice: for a button that shows the choice itself. */
  closes?: boolean;
}

/** A few options of which one is selected; the menu stays open, so that the choice is visible. */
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
