import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import type { ChatSession } from '../records.ts';
import { useChatPatch } from './client.ts';

export function RenameChatDialog({ chat, onClose }: { chat: ChatSession; onClose: () => void }) {
  const { draft, change, forget } = useDraft({ title: chat.title }, `chat-title:${chat.id}`);
  const { title } = draft;
  const patch = useChatPatch(forget);
  return (
    <FormDialog
      open
      sheet
      title="Rename chat"
      description="Choose a title for this chat."
      submitLabel="Save"
      canSubmit={title.trim() !== ''}
      write={patch}
      failed="Could not update this chat."
      onSubmit={() => patch.mutate({ id: chat.id, title }, { onSuccess: onClose })}
      onClose={onClose}
      onCancel={forget}
    >
      <TextInput
        aria-label="Chat title"
        autoFocus
        maxLength={255}
        value={title}
        onChange={(typed) => change({ title: typed })}
        onFocus={({ target }) => target.select()}
      />
    </FormDialog>
  );
}
