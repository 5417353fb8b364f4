import { ChevronLeft, ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link, type To } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import styles from './PeriodNav.module.css';

/** A link if it has `to`, otherwise a button. */
export interface PeriodStep {
  /** "Previous week" */
  label: string;
  to?: To;
  onClick?: () => void;
  disabled?: boolean;
}

export interface PeriodNavProps {
  /** "Week" */
  label: string;
  previous: PeriodStep;
  next: PeriodStep;
  /**
   * The step back to the present: "Today", "This week". There, it is a text of the same width, so that the
   * steps beside it stay where they are pressed.
   */
  today?: PeriodStep & { isShown?: boolean };
  className?: string | undefined;
  /** The name of the current period, unless a heading shows it. */
  children?: ReactNode;
}

/** Navigates through days, weeks or months. */
export function PeriodNav({ label, previous, next, today, className, children }: PeriodNavProps) {
  return (
    <nav aria-label={label} className={classes(styles.nav, className)}>
      <Step {...previous} icon={<ChevronLeft size={16} aria-hidden="true" />} />
      {children && (
        <span className={styles.period} aria-live="polite">
          {children}
        </span>
      )}
      {today?.isShown ? (
        <Button asChild variant="ghost" size="sm" className={styles.present}>
          <span>{today.label}</span>
        </Button>
      ) : (
        today && <Step {...today} />
      )}
      <Step {...next} icon={<ChevronRight size={16} aria-hidden="true" />} />
    </nav>
  );
}

function Step({ label, to, onClick, disabled = false, icon }: PeriodStep & { icon?: ReactNode }) {
  const content = icon ?? label;
  return (
    <Button
      asChild
      variant="ghost"
      size="sm"
      {...(icon !== undefined && { className: styles.arrow, 'aria-label': label, title: label })}
    >
      {to !== undefined && !disabled ? (
        <Link to={to} onClick={onClick}>
          {content}
        </Link>
      ) : (
        // Not `disabled`, so that the button keeps the focus after the last step.
        <button type="button" {...(disabled ? { 'aria-disabled': true } : { onClick })}>
          {content}
        </button>
      )}
    </Button>
  );
}
