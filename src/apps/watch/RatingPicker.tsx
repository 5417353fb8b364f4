/*
 * Lets a rating be chosen in a popover behind a button, and hands the result to `onSave`, where
 * null means no rating. Phones get a sheet that keeps the pick to itself until it is saved. Other
 * devices get a row of stars over a range input: a drag saves on release and closes, while a
 * change of the input saves at once and stays open.
 */
import { Star } from 'lucide-react';
import { cloneElement, type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { Popover } from '#/ui/dialogs/Popover.tsx';
import { fingerSurface } from '#/ui/gestures/fingerSurface.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import styles from './RatingPicker.module.css';
import text from './text.module.css';

interface RatingProps {
  value: number | null;
  onSave: (rating: number | null) => void;
  heading?: string;
  hint?: string | undefined;
}

interface RatingPickerProps extends RatingProps {
  /** The accessible name of the button. */
  label: string;
  /** A borderless button, for the end of a row. */
  quiet?: boolean;
  /**
   * Replaces the star and number inside the button; `label` still names it.
   */
  children?: ReactNode;
}

interface ChoiceProps extends RatingProps {
  onClose: () => void;
}

const points = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10];

/** A rating from 0.5 to 10 in steps of 0.5: stars to drag across or, on a phone, a sheet of numbers. */
export function RatingPicker({
  label,
  quiet,
  heading = 'Your rating',
  children,
  ...rating
}: RatingPickerProps) {
  // Undefined means never opened. After the first press it is only true or false, so the popover
  // stays mounted once it has been used.
  const [open, setOpen] = useState<boolean>();
  const onPhone = useDeviceClass() === 'mobile';
  const Choice = onPhone ? RatingSheet : RatingStars;
  const { value } = rating;
  const trigger = (
    <button type="button" className={quiet ? styles.quiet : styles.pill} aria-label={label}>
      {children ?? (
        <>
          <Star
            size={14}
            className={value === null ? undefined : styles.filled}
            aria-hidden="true"
          />
          {value ?? 'Rate'}
        </>
      )}
    </button>
  );
  // Only the button is rendered until the first press, since a season may have a hundred of these.
  if (open === undefined) {
    // The popover isn't there yet, so the button itself has to announce that it opens a dialog.
    return cloneElement(trigger, {
      'aria-haspopup': 'dialog',
      'aria-expanded': false,
      // The popover is then mounted already open, so the first press is enough.
      onClick: () => setOpen(true),
    });
  }
  return (
    <Popover
      open={open}
      onOpenChange={setOpen}
      title={heading}
      closeLabel="Cancel"
      align={quiet ? 'end' : 'start'}
      offset={6}
      className={styles.bubble}
      trigger={trigger}
    >
      <Choice {...rating} heading={heading} onClose={() => setOpen(false)} />
    </Popover>
  );
}

function RatingStars({ value, heading, hint, onSave, onClose }: ChoiceProps) {
  const slider = useRef<HTMLInputElement>(null);
  const [dragged, setDragged] = useState<number>();
  // While dragging, the stars follow the pointer; otherwise they show the saved value.
  const chosen = dragged ?? value;
  // Ends a choice for good, by release or by clearing. "Done" skips it, since changes made through
  // the input have been saved already.
  const finish = (rating: number | null) => {
    setDragged(undefined);
    onSave(rating);
    onClose();
  };

  return (
    <>
      <div className={styles.starRow}>
        <fieldset
          ref={fingerSurface}
          className={styles.stars}
          aria-label="Rating stars"
          onPointerDown={(event) => {
            // Other mouse buttons leave `dragged` undefined, and the move and release handlers
            // then ignore them.
            if (event.button !== 0) return;
            event.preventDefault();
            // Puts the focus on the range input, so that the arrow keys work after a press on the
            // stars.
            slider.current?.focus();
            // Moves and the release keep arriving here when the pointer leaves the row. Without
            // this, letting go outside would leave the drag unfinished.
            event.currentTarget.setPointerCapture(event.pointerId);
            // Set on the press already, so a tap without any movement also gives a rating.
            setDragged(ratingAt(event));
          }}
          onPointerMove={(event) => dragged !== undefined && setDragged(ratingAt(event))}
          onPointerUp={(event) => dragged !== undefined && finish(ratingAt(event))}
          onPointerCancel={() => setDragged(undefined)}
        >
          {points.map((point) => {
            // The share of this star to cut off from the right. With 7.5 chosen, star 7 gives 0,
            // star 8 gives 0.5 and star 9 gives 1.
            const empty = 1 - Math.min(1, Math.max(0, (chosen ?? 0) - point + 1));
            return (
              <span key={point} aria-hidden="true">
                <Star size={22} strokeWidth={1.5} />
                <Star
                  size={22}
                  strokeWidth={1.5}
                  className={styles.filled}
                  style={{ clipPath: `inset(0 ${empty * 100}% 0 0)` }}
                />
              </span>
            );
          })}
          <input
            ref={slider}
            type="range"
            min={0}
            max={10}
            step={0.5}
            aria-label={heading}
            aria-valuetext={chosen === null ? 'No rating' : undefined}
            value={chosen ?? 0}
            onChange={(event) => onSave(event.target.valueAsNumber || null)}
          />
        </fieldset>
        <strong>{chosen ?? '–'}</strong>
      </div>
      {hint && <p className={text.quiet}>{hint}</p>}
      <div className={styles.actions}>
        <Button variant="ghost" size="sm" onClick={() => finish(null)}>
          Clear rating
        </Button>
        <Button size="sm" onClick={onClose}>
          Done
        </Button>
      </div>
    </>
  );
}

function ratingAt({ clientX, currentTarget }: PointerEvent): number {
  const { left, width } = currentTarget.getBoundingClientRect();
  // Rounds up to the next half point: 125 pixels into a row of 200 is 12.5 of 20 steps, so 13,
  // which is 6.5. The limits matter because a captured pointer can be outside the row; a drag can
  // therefore never clear the rating.
  return Math.max(0.5, Math.min(10, Math.ceil(((clientX - left) / width) * 20) / 2));
}

function RatingSheet({ value, hint, onSave, onClose }: ChoiceProps) {
  // `over` is the saved value that the pick was made on top of.
  const [picked, setPicked] = useState<{ over: number | null; rating: number }>();
  // A pick counts only while that value stands. If 8 was picked over 6 and the value then becomes
  // 7 from elsewhere, the sheet shows 7 and drops the pick.
  const chosen = picked?.over === value ? picked.rating : value;
  // Only remembers the pick; nothing is saved before `finish`.
  const choose = (rating: number) => setPicked({ over: value, rating });
  const finish = (rating: number | null) => {
    onSave(rating);
    onClose();
  };

  return (
    <div className={styles.sheet}>
      <p role="status" className={styles.chosen}>
        {chosen === null ? 'No rating' : `${chosen} / 10`}
      </p>
      <fieldset className={styles.numbers} aria-label="Rating out of 10">
        {points.map((point) => (
          <Button
            key={point}
            variant={point === chosen ? 'primary' : 'ghost'}
            aria-pressed={point === chosen}
            onClick={() => choose(point)}
          >
            {point}
          </Button>
        ))}
      </fieldset>
      <fieldset className={styles.pair} aria-label="Adjust by half a point">
        <Button
          variant="ghost"
          disabled={chosen === null || chosen <= 0.5}
          onClick={() => chosen && choose(chosen - 0.5)}
        >
          − 0.5
        </Button>
        <Button
          variant="ghost"
          disabled={chosen === null || chosen >= 10}
          onClick={() => chosen && choose(chosen + 0.5)}
        >
          + 0.5
        </Button>
      </fieldset>
      {hint && <p className={text.quiet}>{hint}</p>}
      <div className={styles.pair}>
        <Button variant="ghost" onClick={() => finish(null)}>
          Clear rating
        </Button>
        <Button disabled={chosen === null || chosen === value} onClick={() => finish(chosen)}>
          Save rating
        </Button>
      </div>
    </div>
  );
}
