import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import type { ChatSession } from '../records.ts';
import { useChatPatch } from './client.ts';

export function RenameChatDialog({ chat, onClose }: { chat: ChatSession; onClose: () => void }) {
  const [title, setTitle] = useState(chat.title);
  const patch = useChatPatch();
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
    >
      <TextInput
        aria-label="Chat title"
        autoFocus
        maxLength={255}
        value={title}
        onChange={setTitle}
        onFocus={({ target }) => target.select()}
      />
    </FormDialog>
  );
}
