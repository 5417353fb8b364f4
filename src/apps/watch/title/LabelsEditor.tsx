/*
 * Shows a title's labels with a button to remove each, and a button that turns into a text field
 * for adding one. The labels belong to the parent: every change passes a complete new array to
 * `onChange`. Only the draft and whether the field is open are kept here. Enter saves and discards
 * the draft, while Escape or leaving the field only closes it, so the typed text is still there on
 * reopening.
 */
import { Plus, X } from 'lucide-react';
import { type KeyboardEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import type { WatchEntry } from '../records.ts';
import styles from './LabelsEditor.module.css';

interface LabelsEditorProps {
  entry: WatchEntry;
  onChange: (labels: string[]) => void;
}

export function LabelsEditor({ entry: { id, labels }, onChange }: LabelsEditorProps) {
  const form = useForm({ label: '' }, { keptAs: `new label: ${id}` });
  const [isAdding, setAdding] = useState(false);
  const addButton = useRef<HTMLButtonElement>(null);
  const cancelButton = useRef<HTMLButtonElement>(null);
  const close = () => {
    // The add button isn't in the page while the field is open. `flushSync` renders it at once, so
    // that the next line can focus it.
    flushSync(() => setAdding(false));
    addButton.current?.focus();
  };

  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    // While an input method is composing, Enter confirms its text and must not save the label.
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    if (event.key === 'Enter') {
      const label = form.draft.label.trim();
      // A blank or existing label is dropped without a message. Labels must be unique, as they
      // serve as keys and are removed by value. Case counts, so "Drama" and "drama" can coexist.
      if (label && !labels.includes(label)) onChange([...labels, label]);
      form.discard();
    }
    close();
  };

  // Leaving the field closes it, except towards the cancel button, which would otherwise vanish
  // before its click arrives.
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
        <>
          <input
            // biome-ignore lint/a11y/noAutofocus: it replaces the button that was pressed
            autoFocus
            className={styles.field}
            aria-label="New label"
            placeholder="Label, then Enter"
            enterKeyHint="done"
            value={form.draft.label}
            onChange={({ target }) => form.change({ label: target.value })}
            onKeyDown={onKeyDown}
            onBlur={({ relatedTarget }) =>
              relatedTarget !== cancelButton.current && setAdding(false)
            }
          />
          {form.isBegun && (
            <CancelButton ref={cancelButton} form={form} variant="link" size="sm" onClose={close} />
          )}
        </>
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
