import { useLayoutEffect, useRef, useState } from 'react';
import { useIsBusy } from '#/api/waiting.ts';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { HealthSaveFailure } from '../HealthSaveFailure.tsx';
import type { Coffee } from '../records.ts';
import { useMoveCoffee } from './client.ts';
import styles from './drinks.module.css';

/**
 * A coffee's time; a press opens it for editing. What was typed survives a new revision of the coffee, so
 * that a rejected time stays beside its failure and can be sent again.
 */
export function CoffeeTimeButton({ coffee, number }: { coffee: Coffee; number: number }) {
  const [edit, setEdit] = useState<{ from: string; typed: string } | null>(null);
  const moving = useMoveCoffee(coffee);
  const isMoving = useIsBusy(moving);
  const time = formatClockTime(coffee.started_at);
  const button = useRef<HTMLButtonElement>(null);
  // Removing the field blurs it once more, which must not save what Escape has discarded.
  const endedBy = useRef<'Enter' | 'Escape'>(undefined);
  const isOpen = edit !== null;
  useLayoutEffect(() => {
    if (!isOpen && endedBy.current && document.activeElement === document.body)
      button.current?.focus();
  }, [isOpen]);

  const close = () => {
    moving.reset();
    setEdit(null);
  };
  const leave = () => {
    if (!edit || endedBy.current === 'Escape' || isMoving) return;
    if (['', edit.from, time].includes(edit.typed)) close();
    else moving.mutate(edit.typed, () => setEdit(null));
  };
  /** Leaving the field or the page is no answer to why this time was refused. */
  const leaveUnasked = () => (moving.error && moving.variables === edit?.typed) || leave();
  useSaveOnLeaving(leaveUnasked);

  if (!edit) {
    const open = () => {
      endedBy.current = undefined;
      setEdit({ from: time, typed: time });
    };
    return (
      <Button
        ref={button}
        variant="ghost"
        aria-label={`Correct coffee ${number}, ${time}`}
        onClick={open}
      >
        {time}
      </Button>
    );
  }
  return (
    <>
      <input
        type="time"
        // biome-ignore lint/a11y/noAutofocus: it replaces the button that was just pressed.
        autoFocus
        className={classes(forms.textControl, styles.time)}
        aria-label={`Time of coffee ${number}`}
        readOnly={isMoving}
        aria-disabled={isMoving}
        value={edit.typed}
        onChange={(event) => setEdit({ ...edit, typed: event.target.value })}
        onBlur={leaveUnasked}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' && event.key !== 'Escape') return;
          event.preventDefault();
          endedBy.current = event.key;
          if (event.key === 'Escape') close();
          else leave();
        }}
      />
      <HealthSaveFailure saving={moving} again={moving.again} />
    </>
  );
}
