import { Tabs as Base } from '@base-ui/react/tabs';
import { Activity, type ReactNode } from 'react';
import styles from './Tabs.module.css';

export interface TabsProps<Value extends string> {
  /** Names the list of tabs for assistive technology. */
  label: string;
  /** Without panels if all tabs share the content below them. */
  tabs: readonly { value: Value; label: ReactNode; panel?: ReactNode }[];
  value: Value;
  onChange: (value: Value) => void;
}

/** Inactive panels are only hidden, so that what was typed in them is kept. */
export function Tabs<Value extends string>({ label, tabs, value, onChange }: TabsProps<Value>) {
  return (
    <Base.Root className={styles.tabs} value={value} onValueChange={(next) => onChange(next)}>
      <Base.List className={styles.list} aria-label={label} activateOnFocus>
        {tabs.map((tab) => (
          <Base.Tab key={tab.value} value={tab.value} className={styles.tab}>
            {tab.label}
          </Base.Tab>
        ))}
      </Base.List>
      {tabs.map(
        (tab) =>
          tab.panel !== undefined && (
            <Base.Panel key={tab.value} value={tab.value} className={styles.panel} keepMounted>
              {/* What is hidden tells nobody why something failed: then the shell does. */}
              <Activity mode={tab.value === value ? 'visible' : 'hidden'}>{tab.panel}</Activity>
            </Base.Panel>
          ),
      )}
    </Base.Root>
  );
}
