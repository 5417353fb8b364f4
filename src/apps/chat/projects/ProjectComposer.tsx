/*
 * Collects text, attachments, a skill and a model for a new chat, and keeps the unsent text in the
 * shared drafts. Sending makes no request here: it clears the composer and navigates to /chat with
 * the message in the navigation state.
 */
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { FileViewerProvider } from '#/ui/files/FileViewer.tsx';
import { useAttachments } from '../attachments/useAttachments.ts';
import { usePictureNotePrompts } from '../attachments/usePictureNotePrompts.ts';
import { useChatStatus } from '../client.ts';
import { ComposerForm } from '../composer/ComposerForm.tsx';
import { useChatDraft, useChatDrafts } from '../composer/chatDrafts.ts';
import { useChatModelChoice } from '../models/useChatModelChoice.ts';
import { chatHandoffState, type PickedSkill } from '../shared/handoff.ts';
import { unfiled } from './records.ts';

interface ProjectComposerProps {
  /** Null starts an unfiled chat. */
  projectId: string | null;
  name: string;
}

/** Takes a chat's first message and passes it to the new-chat screen, which sends it. */
export function ProjectComposer({ projectId, name }: ProjectComposerProps) {
  const navigate = useNavigate();
  const status = useChatStatus().data;
  // Keys both the draft and the attachments, so each project keeps its own: id "p1" gives
  // "project:p1", and null gives "project:unfiled".
  const place = `project:${projectId ?? unfiled}`;
  const drafts = useChatDrafts();
  const typed = useChatDraft(place);
  const [skill, setSkill] = useState<PickedSkill | null>(null);
  const attachments = useAttachments(place);
  const notes = usePictureNotePrompts(attachments);
  const model = useChatModelChoice(undefined, null, status?.default_thinking);
  // Compared with false, so a status that is still loading doesn't block sending.
  const unavailable = status?.configured === false;
  const label = projectId ? `Start a chat in ${name}` : 'Start a chat';

  // Files or a skill alone are enough to send. The composer is cleared inside the callback, so it
  // keeps its content until prepare hands over the files.
  const send = () => {
    const text = typed.trim();
    const isEmpty = !text && !attachments.files.length && !skill;
    if (isEmpty || attachments.uploading || unavailable) return;
    notes.prepare((files) => {
      // The box is empty by then, so the second half of a double press sends nothing.
      drafts.write(place, '');
      // The message below still carries the skill, since this closure holds the value from its own
      // render.
      setSkill(null);
      attachments.consume(files);
      const message = { text, files, skill, projectId, model: model.newChoice };
      navigate('/chat', { state: chatHandoffState({ kind: 'send', ...message }) });
    });
  };

  return (
    <FileViewerProvider>
      <ComposerForm
        key={attachments.scope}
        label={label}
        placeholder={`${label}…`}
        value={typed}
        onChange={(text) => drafts.write(place, text)}
        skill={skill}
        onSkill={setSkill}
        attachments={attachments}
        notes={notes}
        model={model}
        unavailable={unavailable}
        onSubmit={send}
      />
    </FileViewerProvider>
  );
}
