import { useState } from 'react';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { takeFocus } from '#/ui/kit/whenDrawn.ts';
import { shortDate } from '../records.ts';

interface DayButtonProps {
  label: string;
  day: string | null | undefined;
  required?: boolean;
  className: string | undefined;
  /** Receives an empty text if the field was cleared. */
  onChange: (day: string) => void;
}

/** A short date that turns into a date field while it has the focus. */
export function DayButton({ label, day, required = false, className, onChange }: DayButtonProps) {
  const [state, setState] = useState<'shown' | 'typed' | 'cancelled'>('shown');
  const text = day ? shortDate(day) : 'Add date';
  if (state !== 'typed') {
    return (
      <button
        ref={state === 'cancelled' ? takeFocus : undefined}
        type="button"
        className={className}
        aria-label={`${label}: ${text}`}
        onClick={() => setState('typed')}
      >
        {text}
      </button>
    );
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only handles its field's blur event.
    <div ref={focusField} onBlur={() => setState('shown')}>
      <DateInput
        aria-label={label}
        required={required}
        value={day ?? ''}
        onChange={onChange}
        onCancel={() => setState('cancelled')}
      />
    </div>
  );
}

function focusField(box: HTMLElement | null): void {
  box?.querySelector('input')?.focus();
}
