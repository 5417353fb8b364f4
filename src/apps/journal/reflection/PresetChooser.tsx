/*
 * Lets the user pick a preset from a disclosure, or shows its name as plain text when it can't be
 * changed. The open state belongs to the native details element and not to React, so the code
 * closes it through a ref.
 */
import { ChevronDown } from 'lucide-react';
import { useRef } from 'react';
import shared from '../journal.module.css';
import { useReflectionPresets } from './client.ts';
import styles from './reflection.module.css';

interface PresetChooserProps {
  selected: string;
  disabled: boolean;
  onChange: (key: string) => void;
}

export function PresetChooser({ selected, disabled, onChange }: PresetChooserProps) {
  // Until the presets are loaded the list is empty and no name is found. The plain text then falls
  // back to the key, and the summary to a fixed label.
  const presets = useReflectionPresets().data ?? [];
  const details = useRef<HTMLDetailsElement>(null);
  const name = presets.find((preset) => preset.key === selected)?.name;
  if (disabled) return <span className={styles.presetName}>{name ?? selected}</span>;
  // The focused button disappears with the list, so focus goes back to the summary. Otherwise
  // keyboard users would lose their place.
  const close = () => {
    details.current?.removeAttribute('open');
    details.current?.querySelector('summary')?.focus();
  };
  return (
    <details ref={details} onKeyDown={(event) => event.key === 'Escape' && close()}>
      <summary aria-label="Choose reflection preset" className={styles.presetName}>
        {name ?? 'Open check-in'} <ChevronDown size={14} aria-hidden="true" />
      </summary>
      <div className={styles.presetList}>
        {presets.map((preset) => (
          <button
            key={preset.key}
            type="button"
            className={shared.preset}
            aria-pressed={preset.key === selected}
            onClick={() => {
              close();
              onChange(preset.key);
            }}
          >
            <strong>{preset.name}</strong>
            <br />
            {preset.opening_question}
          </button>
        ))}
      </div>
    </details>
  );
}
