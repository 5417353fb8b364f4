import { Plus, X } from 'lucide-react';
import { type KeyboardEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import styles from './LabelsEditor.module.css';

interface LabelsEditorProps {
  labels: string[];
  onChange: (labels: string[]) => void;
}

export function LabelsEditor({ labels, onChange }: LabelsEditorProps) {
  const [isAdding, setAdding] = useState(false);
  const addButton = useRef<HTMLButtonElement>(null);

  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    const label = event.currentTarget.value.trim();
    if (event.key === 'Enter' && label && !labels.includes(label)) {
      onChange([...labels, label]);
    }
    flushSync(() => setAdding(false));
    addButton.current?.focus();
  };

  return (
    <fieldset className={styles.labels} aria-label="Your labels">
      {labels.map((label) => (
        <span key={label} className={styles.label}>
          {label}
          <button
            type="button"
            aria-label={`Remove label ${label}`}
            onClick={() => onChange(labels.filter((other) => other !== label))}
          >
            <X size={12} aria-hidden="true" />
          </button>
        </span>
      ))}
      {isAdding ? (
        <input
          // biome-ignore lint/a11y/noAutofocus: it replaces the button that was pressed
          autoFocus
          className={styles.field}
          aria-label="New label"
          placeholder="Label, then Enter"
          enterKeyHint="done"
          onKeyDown={onKeyDown}
          onBlur={() => setAdding(false)}
        />
      ) : (
        <button
          ref={addButton}
          type="button"
          className={styles.add}
          onClick={() => setAdding(true)}
        >
          <Plus size={12} aria-hidden="true" />
          Label
        </button>
      )}
    </fieldset>
  );
}
