/*
 * Lays out one screen of the check-in: Close and progress at the top, then what is kept, the
 * question, its content and the buttons that lead on. The callers own the step number and the
 * saving; Step itself only moves the focus. KeptLine is the line that callers can pass as `kept`,
 * tinted in the feeling's colour.
 */
import { X } from 'lucide-react';
import { type ReactNode, useEffect, useRef } from 'react';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { endingField } from '#/ui/kit/endingField.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import shared from './feelings.module.css';
import type { FeelingMoment } from './records.ts';
import styles from './Step.module.css';
import { tint } from './tint.ts';

interface StepProps {
  /**
   * Left out where there is nothing to count, as in WaitForPress; the bar and the "2 of 7" text
   * are then both absent.
   */
  progress?: { step: number; total: number };
  /** What has been saved already. */
  kept?: ReactNode;
  /**
   * Shown as the question, and a change of it moves the focus. Two steps in a row with the same
   * title would not move it, unless the component is mounted anew.
   */
  title: string;
  /**
   * False disables Close, for instance while a save has failed or is still under way.
   */
  canClose?: boolean;
  onClose: () => void;
  /** The buttons that lead on. */
  foot?: ReactNode;
  children: ReactNode;
}

/** One step of a check-in or of drawing the day. */
export function Step({
  progress,
  kept,
  title,
  canClose = true,
  onClose,
  foot,
  children,
}: StepProps) {
  // The heading has tabIndex -1, so that code can focus it though Tab does not stop there.
  const heading = useRef<HTMLHeadingElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each question is read out, and Tab continues from it.
  useEffect(() => heading.current?.focus({ preventScroll: true }), [title]);
  return (
    <div className={styles.step}>
      <div className={styles.head}>
        <IconButton label="Close" disabled={!canClose} {...endingField(onClose)}>
          <X size={20} aria-hidden="true" />
        </IconButton>
        {progress && (
          <>
            <ProgressBar label="Check-in progress" value={progress.step} max={progress.total} />
            <span className={shared.quiet}>
              {progress.step} of {progress.total}
            </span>
          </>
        )}
      </div>
      {kept}
      <h2 ref={heading} tabIndex={-1} className={styles.question}>
        {title}
      </h2>
      {children}
      {foot && <div className={styles.foot}>{foot}</div>}
    </div>
  );
}

export function KeptLine({ moment: { feeling, at } }: { moment: FeelingMoment }) {
  return (
    <p className={classes(styles.kept, shared.tinted)} style={tint(feeling.colour)}>
      <AppIcon icon={feeling.icon} color={feeling.colour} />
      {feeling.name} · {formatClockTime(at)} · kept
    </p>
  );
}
