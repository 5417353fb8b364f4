/*
 * Draws one row for a flag or a rule, and leaves both the order and the open state to its caller.
 * A drag starts at the handle and carries the entry's uuid; a drop on another row goes to
 * order.drop, which works out and saves the new order. Pressing the rest of the row calls
 * onToggle, and the caller then passes an editor as children or not.
 */
import { GripVertical, Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { dragSource, useDropTarget } from '#/ui/gestures/dragAndDrop.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import look from '../jobs.module.css';
import type { JobFlag, JobRule } from '../records.ts';
import styles from './LookingFor.module.css';
import type { Order } from './useOrder.ts';

/**
 * The row has no flag for being open: aria-expanded is read from children, so a caller must pass
 * something falsy while the editor is closed.
 */
interface OrderedEntryProps {
  entry: JobFlag | JobRule;
  order: Order;
  label: string;
  icon?: ReactNode;
  end?: ReactNode;
  onToggle: () => void;
  /** Its editor, while that is open. */
  children: ReactNode;
}

/** The row of a flag or a rule. It is reordered among its kind by its handle, and edited by pressing it. */
export function OrderedEntry({
  entry,
  order,
  label,
  icon,
  end,
  onToggle,
  children,
}: OrderedEntryProps) {
  // List and kind are both part of the drag type, so a row offers itself under a different type
  // than rows of another kind or list. droppedOn checks the kind once more.
  const type = `application/x-job-${order.list}-${entry.kind}`;
  const { over, handlers } = useDropTarget({
    type,
    accepts: (uuid) => uuid !== entry.uuid,
    onDrop: (uuid) => order.drop(uuid, entry.uuid),
  });
  // An entry that isn't saved yet can't be pressed, focused or dragged. useOrder leaves such
  // entries out of the order too.
  return (
    <li inert={isUnsaved(entry.uuid)}>
      <div className={classes(styles.entry, over && styles.over)} {...handlers}>
        {/* Outside the button: not every browser can drag an element inside a button. */}
        <span className={styles.handle} title="Drag to reorder" {...dragSource(type, entry.uuid)}>
          <GripVertical size={16} aria-hidden="true" />
        </span>
        <button
          type="button"
          className={classes(look.pressable, styles.edit)}
          aria-label={label}
          aria-expanded={Boolean(children)}
          onClick={onToggle}
        >
          {icon}
          <span className={classes(look.tight, styles.words)}>
            <b>{entry.name}</b>
            <span className={look.subtle}>{entry.looks_for}</span>
          </span>
          {end && <span className={styles.end}>{end}</span>}
        </button>
      </div>
      {children}
    </li>
  );
}

export function AddEntryButton({ onClick, children }: { onClick: () => void; children: string }) {
  return (
    <div>
      <Button variant="ghost" size="sm" onClick={onClick}>
        <Plus size={16} aria-hidden="true" />
        {children}
      </Button>
    </div>
  );
}
