/*
 * Creates a flag of a given kind without a submit button. Leaving either field, or pressing Enter
 * or Tab in the second one, tries to add it, and an attempt does nothing until both texts are
 * filled. Moving to the cancel button is the one way out of a field that does not count as leaving
 * it.
 */
import { type FocusEvent, useRef } from 'react';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useAddEntry } from '../client.ts';
import { SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import type { JobFlag } from '../records.ts';
import styles from './LookingFor.module.css';

interface FlagCreatorProps {
  kind: JobFlag['kind'];
  onAdded: (flag: JobFlag) => void;
  /**
   * Also called when the mutation succeeds without returning a flag, since there is nothing to
   * pass to `onAdded`.
   */
  onCancel: () => void;
}

export function FlagCreator({ kind, onAdded, onCancel }: FlagCreatorProps) {
  // The kind is part of the key, so drafts of a good sign and of an issue are kept apart.
  const form = useForm({ name: '', looks_for: '' }, { keptAs: `new flag: ${kind}` });
  const { draft, change } = form;
  const add = useAddEntry('flags', form);
  const cancel = useRef<HTMLButtonElement>(null);

  const tryToAdd = () => {
    const flag = { name: draft.name.trim(), looks_for: draft.looks_for.trim(), kind };
    if (flag.name && flag.looks_for)
      add.mutate(flag, (added) => (added ? onAdded(added) : onCancel()));
  };
  // `relatedTarget` is the element that gets the focus, or null if none does, which also leads to
  // an attempt. Without this test, pressing the cancel button with both fields filled would add
  // the flag first.
  const onBlur = ({ relatedTarget }: FocusEvent) => {
    if (relatedTarget !== cancel.current) tryToAdd();
  };

  return (
    <div className={styles.editor}>
      <p className={look.subtle}>Your flag is added when both fields are filled.</p>
      <TextInput
        label="Name"
        autoFocus
        value={draft.name}
        onChange={(name) => change({ name })}
        onBlur={onBlur}
      />
      <TextInput
        label="What Ostrel looks for"
        value={draft.looks_for}
        onChange={(looks_for) => change({ looks_for })}
        onBlur={onBlur}
        // After Tab, "Cancel" has the focus.
        onKeyDown={({ key }) => (key === 'Enter' || key === 'Tab') && tryToAdd()}
      />
      <SaveFailureLine saving={add}>
        Could not add this flag. Check that its name is unique, then try again.
      </SaveFailureLine>
      <div>
        <CancelButton ref={cancel} form={form} size="sm" onClose={onCancel} />
      </div>
    </div>
  );
}
