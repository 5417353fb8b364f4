import { type FocusEvent, useRef } from 'react';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useAddEntry } from '../client.ts';
import { WriteFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import type { JobFlag } from '../records.ts';
import styles from './LookingFor.module.css';

interface FlagCreatorProps {
  kind: JobFlag['kind'];
  onAdded: (uuid: string) => void;
  onCancel: () => void;
}

export function FlagCreator({ kind, onAdded, onCancel }: FlagCreatorProps) {
  const { draft, change, forget } = useDraft({ name: '', looks_for: '' }, `job-flag-${kind}`);
  const add = useAddEntry('flags', (uuid) => {
    forget();
    onAdded(uuid);
  });
  const cancel = useRef<HTMLButtonElement>(null);
  const isSent = useRef(false);

  const tryToAdd = () => {
    const flag = { name: draft.name.trim(), looks_for: draft.looks_for.trim(), kind };
    if (!flag.name || !flag.looks_for || isSent.current) return;
    isSent.current = true;
    add.mutate(flag, {
      onError: () => {
        isSent.current = false;
      },
    });
  };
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
        onKeyDown={({ key }) => key === 'Enter' && tryToAdd()}
      />
      <WriteFailureLine write={add}>
        Could not add this flag. Check that its name is unique, then try again.
      </WriteFailureLine>
      <div>
        <Button
          ref={cancel}
          variant="ghost"
          size="sm"
          // Not every browser focuses a pressed button. Without the focus here, leaving the text box would
          // save the flag.
          onMouseDown={(event) => {
            event.preventDefault();
            event.currentTarget.focus();
          }}
          onClick={() => {
            forget();
            onCancel();
          }}
        >
          Cancel
        </Button>
      </div>
    </div>
  );
}
