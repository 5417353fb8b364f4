import { ApiError } from '#/api/ApiError.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import { useUpdateEntry } from '../client.ts';
import styles from '../journal.module.css';
import { entryText, itemsWithText, type JournalEntry } from '../records.ts';

/**
 * The edited text of an entry, kept until it is saved or discarded, together with the revision that the
 * edit started from. With a newer revision, it could silently overwrite a change made elsewhere.
 */
export function useEntryEdit(entry: JournalEntry) {
  const start = { text: entryText(entry), revision: entry.revision };
  const { draft, from, change, endWith } = useDraft(start, `journal-entry ${entry.id}`);
  return {
    ...draft,
    isChanged: draft.text !== from.text,
    type: (text: string) => change({ text, revision: draft.revision }),
    endWith,
  };
}

interface EntryEditorProps {
  journal: string;
  entry: JournalEntry;
  edit: ReturnType<typeof useEntryEdit>;
  onReload: () => void;
  onClose: () => void;
}

export function EntryEditor({ journal, entry, edit, onReload, onClose }: EntryEditorProps) {
  const end = edit.endWith(onClose);
  const update = useUpdateEntry(journal, entry.id, end);
  const { text, revision } = edit;
  const save = () => update.mutate({ revision, items: itemsWithText(entry, text) });
  const reload = () => {
    onReload();
    end();
  };
  return (
    <div className={styles.stack}>
      <FormField label="Entry text">
        <GrowingTextArea ref={focusAtEnd} rows={6} value={text} onChange={edit.type} />
      </FormField>
      <div className={styles.row}>
        <Button disabled={!text.trim()} loading={update.isPending} onClick={save}>
          Save
        </Button>
        <Button variant="ghost" onClick={end}>
          Cancel
        </Button>
      </div>
      {update.error instanceof ApiError && update.error.status === 409 ? (
        <>
          <Failure action={{ label: 'Reload', run: reload }}>
            This entry changed elsewhere. Reload to see the latest.
          </Failure>
          <CopyButton asButton label="Copy your text" text={text} />
        </>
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
