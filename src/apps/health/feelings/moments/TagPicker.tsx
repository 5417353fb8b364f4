import { useState } from 'react';
import { isUnsaved, randomId } from '#/platform/randomId.ts';
import { CommitOnBlurInput } from '#/ui/fields/CommitOnBlurInput.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import styles from '../feelings.module.css';
import type { FeelingTag } from '../records.ts';
import type { MomentDrafting } from './useMomentDraft.ts';

interface TagPickerProps {
  tags: readonly FeelingTag[];
  selected: readonly string[];
  creating: MomentDrafting['creatingTag'];
  onChange: (selected: string[]) => void;
}

/** The reasons for a moment. A missing one can be created here. */
export function TagPicker({ tags, selected, creating, onChange }: TagPickerProps) {
  /** The box for a new tag: each press of "+ tag" opens another one, also while the last tag is being saved. */
  const [box, setBox] = useState<{ key: string; isSent?: boolean }>();
  const toggle = (uuid: string) =>
    onChange(
      selected.includes(uuid) ? selected.filter((one) => one !== uuid) : [...selected, uuid],
    );
  const add = (label: string) => {
    if (!box || label === '') return;
    setBox({ ...box, isSent: true });
    creating.mutate({ label, icon: 'icon:circle', archived: false }, () =>
      setBox((now) => (now?.key === box.key ? undefined : now)),
    );
    if (box.isSent) creating.reset();
  };
  const cancel = () => {
    setBox(undefined);
    // Otherwise it is another tag that was refused.
    if (box?.isSent) creating.reset();
  };
  const isOnItsWay = box?.isSent && creating.isPending;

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
              inert={isUnsaved(uuid)}
              onClick={() => toggle(uuid)}
            >
              {label}
            </button>
          ))}
        <button
          type="button"
          className={styles.chip}
          onClick={() => (!box || isOnItsWay) && setBox({ key: randomId() })}
        >
          + tag
        </button>
      </div>
      {box && (
        <CommitOnBlurInput
          key={box.key}
          // If the server refuses the tag, it is here again.
          hidden={isOnItsWay}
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
      <HealthSaveFailure saving={creating} />
    </div>
  );
}
