import { useLayoutEffect, useRef, useState } from 'react';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import type { Coffee } from '../records.ts';
import { SaveFailure } from '../SaveFailure.tsx';
import { useMoveCoffee } from './client.ts';
import styles from './drinks.module.css';

/**
 * A coffee's time; a press opens it for correcting. What was typed outlasts a new revision of the
 * coffee, so that a refused time stays with its failure and can be sent again.
 */
export function CoffeeTimeButton({ coffee, number }: { coffee: Coffee; number: number }) {
  const time = formatClockTime(coffee.started_at);
  const [edit, setEdit] = useState<{ from: string; typed: string } | null>(null);
  const moving = useMoveCoffee(coffee, () => setEdit(null));
  const control = useRef<HTMLElement>(null);
  const takeControl = (element: HTMLElement | null) => {
    control.current = element;
  };
  // Left by a key, the keyboard goes on from here; left for something else, it stays there.
  const keepsFocus = useRef(false);
  const cancelled = useRef(false);
  const isOpen = edit !== null;
  useLayoutEffect(() => {
    if (!keepsFocus.current || (isOpen && moving.isPending)) return;
    if (document.activeElement === document.body) control.current?.focus();
  }, [isOpen, moving.isPending]);

  const close = () => {
    moving.reset();
    setEdit(null);
  };
  const leave = () => {
    if (!edit || cancelled.current || moving.isPending) return;
    if (['', edit.from, time].includes(edit.typed)) close();
    else moving.mutate(edit.typed);
  };
  useSaveOnLeaving(() => moving.isError || leave());

  if (!edit) {
    const open = () => {
      cancelled.current = false;
      keepsFocus.current = false;
      setEdit({ from: time, typed: time });
    };
    return (
      <Button
        ref={takeControl}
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
        ref={takeControl}
        type="time"
        // biome-ignore lint/a11y/noAutofocus: it takes the place of the button that was just pressed.
        autoFocus
        className={classes(forms.textControl, styles.time)}
        aria-label={`Time of coffee ${number}`}
        disabled={moving.isPending}
        value={edit.typed}
        onChange={(event) => setEdit({ ...edit, typed: event.target.value })}
        onBlur={leave}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' && event.key !== 'Escape') return;
          event.preventDefault();
          keepsFocus.current = true;
          cancelled.current = event.key === 'Escape';
          if (cancelled.current) close();
          else event.currentTarget.blur();
        }}
      />
      <SaveFailure error={moving.error} className={styles.failure} />
    </>
  );
}
