/*
 * Edits the text of an existing entry. The draft lives in a form that the caller creates with
 * useEntryEdit and passes in, so it isn't tied to the editor being open. A save sends both the
 * text that the edit began from and the new one, which lets the write detect a change made
 * elsewhere. Such a conflict is shown with a reload and a way to copy the draft; other failures
 * appear as a notice.
 */
import { ApiError } from '#/api/ApiError.ts';
import { useFailureText } from '#/api/failureView.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { LeftOverText } from '#/ui/fields/LeftOverText.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { useUpdateEntry } from '../client.ts';
import styles from '../journal.module.css';
import { entryText, type JournalEntry } from '../records.ts';

export const useEntryEdit = (entry: JournalEntry) =>
  useForm({ text: entryText(entry) }, { keptAs: `journal entry ${entry.id}`, texts: ['text'] });

interface EntryEditorProps {
  journal: string;
  entry: JournalEntry;
  form: ReturnType<typeof useEntryEdit>;
  onReload: () => void;
  onClose: () => void;
}

export function EntryEditor({ journal, entry, form, onReload, onClose }: EntryEditorProps) {
  const update = useUpdateEntry(journal, entry.id, { form });
  const failure = useFailureText(update, 'Could not save this entry.');
  const { text } = form.draft;
  const cancel = () => {
    form.discard();
    onClose();
  };
  // Cancelling also discards the draft, so the editor closes and the page shows the entry as it is
  // read anew. This is why the user is offered a copy of the text beside the reload.
  const reload = () => {
    onReload();
    cancel();
  };
  return (
    <div className={styles.stack}>
      <LeftOverText form={form} />
      <FormField label="Entry text">
        <GrowingTextArea
          ref={focusAtEnd}
          rows={6}
          value={text}
          onChange={(typed) => form.change({ text: typed })}
        />
      </FormField>
      <div className={styles.row}>
        <Button
          disabled={!text.trim()}
          loading={update}
          onClick={() => update.mutate({ from: form.from, to: { text } }, onClose)}
        >
          Save
        </Button>
        <Button variant="ghost" onClick={cancel}>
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
        failure && <Notice tone="error">{failure}</Notice>
      )}
    </div>
  );
}

/**
 * Kept outside the component so that the ref doesn't change: an inline one would run after each
 * render and move the cursor to the end while typing.
 */
function focusAtEnd(box: HTMLTextAreaElement | null): void {
  // An empty selection at the end: with a text of 5 characters, from 5 to 5.
  box?.setSelectionRange(box.value.length, box.value.length);
  box?.focus({ preventScroll: true });
}
