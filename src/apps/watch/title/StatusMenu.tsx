/*
 * Shows a title's status as a button that opens a menu for changing it, with a priority stepper
 * added while the title is on the watchlist. Both controls hand `saves.personal` just the field
 * they change and keep no state here. What they display comes back through the `entry` prop, so
 * the label, the chosen option and the priority number change when the parent passes a changed
 * entry.
 */
import { ChevronDown } from 'lucide-react';
import { Menu, MenuChoices, MenuItem, MenuRule } from '#/ui/kit/Menu.tsx';
import picker from '../RatingPicker.module.css';
import { statusLabel, type WatchEntry, type WatchStatus, watchStatuses } from '../records.ts';
import type { TitleSaves } from '../useTitleSaves.ts';
import styles from './menus.module.css';

/**
 * Carries the status only as a data attribute and has no text, so each use needs the label beside
 * it.
 */
const Dot = ({ status }: { status: WatchStatus }) => (
  <span className={styles.dot} data-status={status} />
);

/**
 * Built once when the module loads, since the choices depend on no entry. Their order in the menu
 * is that of `watchStatuses`.
 */
const options = watchStatuses.map((value) => ({
  value,
  label: statusLabel(value),
  icon: <Dot status={value} />,
}));

export function StatusMenu({ entry, saves }: { entry: WatchEntry; saves: TitleSaves }) {
  const { status, priority } = entry;
  // Clamps to 0 through 100, so the last step may be shorter than 5: from 98, raising gives 103
  // and saves 100, and from 3, lowering gives -2 and saves 0. The buttons are disabled at the same
  // two bounds, where a step would change nothing.
  const movePriority = (step: number) =>
    saves.personal({ priority: Math.max(0, Math.min(100, priority + step)) });
  return (
    <Menu
      align="start"
      trigger={
        <button type="button" className={picker.pill} aria-label={`Status: ${statusLabel(status)}`}>
          <Dot status={status} />
          {statusLabel(status)}
          <ChevronDown size={14} aria-hidden="true" />
        </button>
      }
    >
      <MenuChoices
        closes
        label="Status"
        options={options}
        value={status}
        onChange={(chosen) => saves.personal({ status: chosen })}
      />
      {status === 'watchlist' && (
        <>
          <MenuRule />
          <div className={styles.priority}>
            <span className={styles.twoLines}>
              Watchlist priority <small>Higher comes first</small>
            </span>
            <MenuItem
              keepOpen
              label="Lower watchlist priority"
              disabled={priority <= 0}
              onSelect={() => movePriority(-5)}
            >
              −
            </MenuItem>
            {/* The only role that is allowed in a menu and can contain changing text. */}
            {/* biome-ignore lint/a11y/useSemanticElements: a fieldset isn't allowed in a menu */}
            <span role="group" aria-label="Watchlist priority" aria-live="polite">
              {priority}
            </span>
            <MenuItem
              keepOpen
              label="Raise watchlist priority"
              disabled={priority >= 100}
              onSelect={() => movePriority(5)}
            >
              +
            </MenuItem>
          </div>
        </>
      )}
    </Menu>
  );
}
