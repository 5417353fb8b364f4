import { useEffect, useRef } from 'react';
import { AttachmentPicker } from '../attachments/AttachmentPicker.tsx';
import { AttachmentTray } from '../attachments/AttachmentTray.tsx';
import { PictureNotePrompt } from '../attachments/PictureNotePrompt.tsx';
import type { Attachments } from '../attachments/useAttachments.ts';
import type { PictureNotePrompts } from '../attachments/usePictureNotePrompts.ts';
import { ModelPicker } from '../models/ModelPicker.tsx';
import type { ChatModelChoice } from '../models/useChatModelChoice.ts';
import { ChatComposer, type ChatComposerProps } from './ChatComposer.tsx';

type WiredHere =
  | 'box'
  | 'hasFiles'
  | 'uploading'
  | 'onPasteFiles'
  | 'modelPicker'
  | 'attachmentPicker'
  | 'attachmentTray'
  | 'attachmentPrompt';

interface ComposerFormProps extends Omit<ChatComposerProps, WiredHere> {
  box?: ChatComposerProps['box'];
  attachments: Attachments;
  notes: PictureNotePrompts;
  model: ChatModelChoice;
  modelBusy?: boolean;
  /** The queued message being edited has files or a skill, so it needs no text. */
  editedHasMore?: boolean;
}

/**
 * The message box with its files, skills and model, in a chat and on a project's page. Its `key`
 * remounts it for each user and conversation, so that a recording never reaches another one.
 */
export function ComposerForm({
  attachments,
  notes: { request, edit },
  model,
  modelBusy = false,
  editedHasMore = false,
  ...composer
}: ComposerFormProps) {
  const ownBox = useRef<HTMLTextAreaElement>(null);
  const box = composer.box ?? ownBox;
  const editing = composer.onCancelEdit !== undefined;
  const asking = request !== null;

  const wasAsking = useRef(false);
  useEffect(() => {
    if (wasAsking.current && !asking) box.current?.focus({ preventScroll: true });
    wasAsking.current = asking;
  }, [asking, box]);

  return (
    <ChatComposer
      {...composer}
      box={box}
      hasFiles={editing ? editedHasMore : attachments.files.length > 0}
      uploading={!editing && attachments.uploading}
      onPasteFiles={attachments.add}
      modelPicker={
        <ModelPicker
          models={model.models}
          choice={model.choice}
          busy={modelBusy || model.busy}
          onChange={model.change}
        />
      }
      attachmentPicker={
        <AttachmentPicker
          attachments={attachments}
          box={box}
          disabled={composer.unavailable || asking}
          onSkill={composer.onSkill}
        />
      }
      attachmentTray={<AttachmentTray attachments={attachments} onNote={edit} disabled={asking} />}
      attachmentPrompt={request && <PictureNotePrompt key={request.file.id} {...request} />}
    />
  );
}
