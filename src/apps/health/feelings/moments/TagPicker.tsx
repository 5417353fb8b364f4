import { useRef, useState } from 'react';
import { CommitOnBlurInput } from '#/ui/fields/CommitOnBlurInput.tsx';
import { SaveFailure } from '../../SaveFailure.tsx';
import { useCreateDefinition } from '../client.ts';
import styles from '../feelings.module.css';
import type { FeelingTag } from '../records.ts';

interface TagPickerProps {
  tags: readonly FeelingTag[];
  selected: readonly string[];
  /** Gets a function of the current selection, which may have changed while a tag was being created. */
  onChange: (change: (selected: string[]) => string[]) => void;
  onBusy?: (busy: boolean) => void;
}

/** The reasons for a moment. A missing one can be created here. */
export function TagPicker({ tags, selected, onChange, onBusy }: TagPickerProps) {
  const [isAdding, setAdding] = useState(false);
  const create = useCreateDefinition('tags');
  /** The box sends its text again if it is left once more. */
  const added = useRef('');

  const toggle = (uuid: string) =>
    onChange((now) => (now.includes(uuid) ? now.filter((one) => one !== uuid) : [...now, uuid]));

  async function add(label: string) {
    if (label === '' || label === added.current) return;
    added.current = label;
    onBusy?.(true);
    const tag = await create
      .mutateAsync({ label, icon: 'icon:circle', archived: false })
      .catch(() => null);
    if (!tag) added.current = '';
    else {
      onChange((now) => [...now.filter((uuid) => uuid !== tag.uuid), tag.uuid]);
      setAdding(false);
    }
    onBusy?.(false);
  }

  function open() {
    added.current = '';
    setAdding(true);
  }

  function cancel() {
    setAdding(false);
    create.reset();
  }

  return (
    <div className={styles.section}>
      <div className={styles.chips}>
        {tags
          .filter((tag) => !tag.archived || selected.includes(tag.uuid))
          .map(({ uuid, label }) => (
            <button
              key={uuid}
              type="button"
              className={styles.chip}
              aria-pressed={selected.includes(uuid)}
              onClick={() => toggle(uuid)}
            >
              {label}
            </button>
          ))}
        <button type="button" className={styles.chip} onClick={open}>
          + tag
        </button>
      </div>
      {isAdding && (
        <CommitOnBlurInput
          aria-label="New tag"
          placeholder="Tag"
          maxLength={120}
          aria-required
          autoFocus
          value=""
          onCommit={add}
          onCancel={cancel}
          // Touch screens have no Escape: a box left empty closes, and doesn't ask to be filled in.
          onBlurCapture={({ currentTarget }) => currentTarget.value.trim() === '' && cancel()}
        />
      )}
      <SaveFailure write={create} />
    </div>
  );
}
