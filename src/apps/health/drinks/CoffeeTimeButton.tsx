import { useLayoutEffect, useRef, useState } from 'react';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { CommitOnBlurInput } from '#/ui/fields/CommitOnBlurInput.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import type { Coffee } from '../records.ts';
import { SaveFailure } from '../SaveFailure.tsx';
import { useMoveCoffee } from './client.ts';
import styles from './drinks.module.css';

/** A coffee's time; a press opens it for editing. */
export function CoffeeTimeButton({ coffee, number }: { coffee: Coffee; number: number }) {
  const time = formatClockTime(coffee.started_at);
  /**
   * The time when the field was opened, null once it is closed. A rejected time stays in the field, even if
   * the coffee has another one by then.
   */
  const [opened, setOpened] = useState<string | null>();
  const moving = useMoveCoffee(coffee, () => setOpened(null));
  const button = useRef<HTMLButtonElement>(null);
  useLayoutEffect(() => {
    // Unless the user has moved on to something else.
    if (opened === null && document.activeElement === document.body) button.current?.focus();
  }, [opened]);
  const close = () => {
    moving.reset();
    setOpened(null);
  };

  if (!opened) {
    return (
      <Button
        ref={button}
        variant="ghost"
        aria-label={`Correct coffee ${number}, ${time}`}
        onClick={() => setOpened(time)}
      >
        {time}
      </Button>
    );
  }
  return (
    <>
      <CommitOnBlurInput
        type="time"
        autoFocus
        className={classes(forms.textControl, styles.time)}
        aria-label={`Time of coffee ${number}`}
        readOnly={moving.isPending}
        aria-disabled={moving.isPending}
        value={opened}
        onCancel={close}
        onBlurCapture={({ currentTarget: { value } }) => ['', opened].includes(value) && close()}
        onCommit={(typed) => typed && moving.mutate(typed)}
      />
      <SaveFailure write={moving} className={styles.failure} />
    </>
  );
}
