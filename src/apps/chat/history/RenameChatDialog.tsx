/*
 * Edits a chat's title in a form dialog. The draft starts from the current title, which is
 * selected on focus so that typing replaces it, and saving sends the draft as a patch for this
 * chat.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import type { ChatSession } from '../records.ts';
import { useChatPatch } from './client.ts';

export function RenameChatDialog({ chat, onClose }: { chat: ChatSession; onClose: () => void }) {
  // Once: a name that comes late would not be selected, and what is typed would stand behind it.
  const form = useForm(() => ({ title: chat.title }));
  // The title goes out as typed; trimming only decides whether it can be saved. Three spaces can't
  // be submitted, while " Plan " is sent with its spaces.
  const { title } = form.draft;
  const patch = useChatPatch({ form });
  return (
    <FormDialog
      open
      sheet
      title="Rename chat"
      description="Choose a title for this chat."
      submitLabel="Save"
      canSubmit={title.trim() !== ''}
      saving={patch}
      failed="Could not update this chat."
      onSubmit={() => patch.mutate({ id: chat.id, title }, onClose)}
      onClose={onClose}
    >
      <TextInput
        aria-label="Chat title"
        autoFocus
        maxLength={255}
        value={title}
        onChange={(typed) => form.change({ title: typed })}
        onFocus={({ target }) => target.select()}
      />
    </FormDialog>
  );
}
