import { useState } from 'react';
import { ApiError } from '#/api/ApiError.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import { useUpdateEntry } from '../client.ts';
import styles from '../journal.module.css';
import { entryText, itemsWithText, type JournalEntry } from '../records.ts';

interface EntryEditorProps {
  journal: string;
  entry: JournalEntry;
  onReload: () => void;
  onClose: () => void;
}

export function EntryEditor({ journal, entry, onReload, onClose }: EntryEditorProps) {
  // With the revision of a later read, a change made elsewhere would be overwritten unnoticed.
  const [began] = useState(entry);
  const [text, setText] = useState(() => entryText(entry));
  const update = useUpdateEntry(journal, entry.id, onClose);
  const save = () => update.mutate({ revision: began.revision, items: itemsWithText(began, text) });
  const reload = () => {
    onReload();
    onClose();
  };
  return (
    <div className={styles.stack}>
      <FormField label="Entry text">
        <GrowingTextArea
          ref={focusAtEnd}
          rows={6}
          readOnly={update.isPending}
          value={text}
          onChange={setText}
        />
      </FormField>
      <div className={styles.row}>
        <Button disabled={!text.trim()} loading={update.isPending} onClick={save}>
          Save
        </Button>
        <Button variant="ghost" onClick={onClose}>
          Cancel
        </Button>
      </div>
      {update.error instanceof ApiError && update.error.status === 409 ? (
        <Failure action={{ label: 'Reload', run: reload }}>
          This entry changed elsewhere. Reload to see the latest.
        </Failure>
      ) : (
        <WriteFailure write={update}>Could not save this entry.</WriteFailure>
      )}
    </div>
  );
}

function focusAtEnd(box: HTMLTextAreaElement | null): void {
  box?.setSelectionRange(box.value.length, box.value.length);
  box?.focus({ preventScroll: true });
}
