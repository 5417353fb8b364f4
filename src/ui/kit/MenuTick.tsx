import type { ReactNode } from 'react';
import styles from './Menu.module.css';
import { Base } from './menuBase.tsx';

export interface MenuTickProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  /** For the only tick of a menu. Otherwise the menu stays open for the next one. */
  closes?: boolean;
  children: ReactNode;
}

/** A menu item that is on or off. */
export function MenuTick({ checked, onChange, closes = false, children }: MenuTickProps) {
  return (
    <Base.CheckboxItem
      className={styles.item}
      checked={checked}
      closeOnClick={closes}
      onCheckedChange={(next) => onChange(next)}
    >
      {children}
      <Base.CheckboxItemIndicator className={styles.check}>✓</Base.CheckboxItemIndicator>
    </Base.CheckboxItem>
  );
}

/** Menu items under a heading. */
export function MenuGroup({ heading, children }: { heading: string; children: ReactNode }) {
  return (
    <Base.Group>
      <Base.GroupLabel className={styles.heading}>{heading}</Base.GroupLabel>
      {children}
    </Base.Group>
  );
}
