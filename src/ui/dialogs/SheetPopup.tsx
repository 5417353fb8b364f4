import { Dialog as Base } from '@base-ui/react/dialog';
import { type TouchEvent, useRef } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import { DialogPopup, type DialogPopupProps } from './DialogPopup.tsx';
import styles from './SheetPopup.module.css';

const pullDistance = 80;

/** A dialog's frame at the bottom edge, with a handle. Pulling it down closes it. */
export function SheetPopup({ className, children, ...rest }: DialogPopupProps) {
  const closer = useRef<HTMLButtonElement>(null);
  const pulledFrom = useRef(Number.POSITIVE_INFINITY);
  return (
    <DialogPopup
      {...rest}
      className={classes(styles.sheet, className)}
      onTouchStart={(event) => {
        const touch = canPull(event) ? event.touches[0] : undefined;
        pulledFrom.current = touch?.clientY ?? Number.POSITIVE_INFINITY;
      }}
      onTouchEnd={({ changedTouches }) => {
        const pulled = (changedTouches[0]?.clientY ?? 0) - pulledFrom.current;
        if (pulled > pullDistance) closer.current?.click();
      }}
    >
      {children}
      <Base.Close ref={closer} hidden />
    </DialogPopup>
  );
}

/** Not where pulling scrolls something back up, nor in a form, where a slip would lose the text. */
function canPull({ target, currentTarget: sheet }: TouchEvent): boolean {
  if (!(target instanceof Element) || !sheet.contains(target)) return false;
  if (target.closest('form, input, textarea')) return false;
  for (let box: Element | null = target; box && sheet.contains(box); box = box.parentElement) {
    if (box.scrollTop > 0) return false;
  }
  return true;
}
