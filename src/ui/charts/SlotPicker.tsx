import {
  type ComponentPropsWithoutRef,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useRef,
} from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './SlotPicker.module.css';
import { slotUnder } from './slots.ts';

export interface Slot {
  /** Describes all that the slot shows: "09:00: no reading". */
  label: string;
  /** What it shows, unless the picker lies on top of a chart. */
  content?: ReactNode;
  className?: string | undefined;
}

interface SlotPickerProps
  extends Pick<ComponentPropsWithoutRef<'fieldset'>, 'className' | 'style'> {
  label: string;
  slots: Slot[];
  selected: number | null;
  onSelect: (index: number) => void;
}

/** The hours or days of a chart as buttons side by side: selected by a press, a drag or the arrow keys. */
export function SlotPicker({
  label,
  slots,
  selected,
  onSelect,
  className,
  style,
}: SlotPickerProps) {
  const drag = useSlotDrag(slots.length, onSelect);
  const tabStop = selected !== null && slots[selected] ? selected : 0;

  const step = (event: KeyboardEvent<HTMLElement>, from: number) => {
    const direction = directions[event.key];
    if (!direction || event.altKey || event.metaKey) return;
    event.preventDefault();
    const to = (from + direction + slots.length) % slots.length;
    event.currentTarget.parentElement?.querySelectorAll('button')[to]?.focus();
    onSelect(to);
  };

  return (
    <fieldset
      {...drag}
      aria-label={label}
      className={classes(styles.slots, className)}
      style={style}
    >
      {slots.map((slot, index) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: a slot is its index, and keeps the focus.
          key={index}
          type="button"
          className={classes(styles.slot, slot.className)}
          aria-label={slot.label}
          aria-pressed={index === selected}
          tabIndex={index === tabStop ? 0 : -1}
          onClick={() => onSelect(index)}
          onKeyDown={(event) => step(event, index)}
        >
          {slot.content}
        </button>
      ))}
    </fieldset>
  );
}

const directions: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 };

/** A finger that has moved less than this may still be about to scroll. */
const touchSlack = 8;

function useSlotDrag(count: number, onSelect: (index: number) => void) {
  const drag = useRef<{ startX: number; chosen?: number }>(undefined);

  const follow = (event: PointerEvent) => {
    const { current } = drag;
    if (!current) return;
    if (current.chosen === undefined) {
      const moved = Math.abs(event.clientX - current.startX);
      if (event.pointerType === 'touch' && moved <= touchSlack) return;
      event.currentTarget.setPointerCapture(event.pointerId);
    }
    const index = slotUnder(event, count);
    if (index === undefined || index === current.chosen) return;
    current.chosen = index;
    // The arrow keys continue from where the pointer stopped.
    event.currentTarget.querySelectorAll('button')[index]?.focus({ preventScroll: true });
    onSelect(index);
  };
  const end = () => {
    drag.current = undefined;
  };

  return {
    onPointerDown: (event: PointerEvent) => {
      if (event.button !== 0) return;
      drag.current = { startX: event.clientX };
      follow(event);
    },
    onPointerMove: follow,
    onPointerUp: end,
    onPointerCancel: end,
    onLostPointerCapture: (event: PointerEvent) => {
      // The touched button loses the pointer capture when the drag starts, which doesn't end the drag.
      if (event.target === event.currentTarget) end();
    },
  };
}
