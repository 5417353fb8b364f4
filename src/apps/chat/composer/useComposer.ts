import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { forgetFailedSave } from '#/api/failedSaves.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { currentDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useStableCallback } from '#/ui/kit/useStableCallback.ts';
import { useAttachments } from '../attachments/useAttachments.ts';
import { usePictureNotePrompts } from '../attachments/usePictureNotePrompts.ts';
import { bodyOf, useChatStatus } from '../client.ts';
import { useChatModelChoice } from '../models/useChatModelChoice.ts';
import type { ChatSession } from '../records.ts';
import type { SessionController } from '../sessionController.ts';
import type { ChatHandoff, Outgoing, PickedSkill } from '../shared/handoff.ts';
import { useChatHandoff } from '../useChatHandoff.ts';
import { useWaitingLine } from '../waiting/useWaitingLine.ts';
import { useChatDrafts } from './chatDrafts.ts';
import { type Outbox, type SentMessage, useOutbox } from './outbox.ts';

interface Shown {
  /** Null on the new-chat page. */
  conversationId: string | null;
  chat: ChatSession | undefined;
  session: SessionController;
}

/** The way of a message out of a conversation's box, and back into it when it could not be sent. */
export function useComposer({ conversationId, chat, session }: Shown) {
  const status = useChatStatus().data;
  const drafts = useChatDrafts();
  const outbox = useOutbox();
  const [picked, setPicked] = useState<{ key: number; skill: PickedSkill | null }>();
  // A skill belongs to the conversation that it was picked for, and is dropped when that is left.
  const skill = picked?.key === session.key ? picked.skill : null;
  const pickSkill = (next: PickedSkill | null) => setPicked({ key: session.key, skill: next });
  const attachments = useAttachments(conversationId);
  const notes = usePictureNotePrompts(attachments, session.key);
  const model = useChatModelChoice(chat, conversationId, status?.default_thinking);
  const line = useWaitingLine(conversationId, session.pending !== null, drafts.restore);
  const { box, focus } = useBoxFocus(session.key, line.editing?.id);
  /** Of a first message that has come back into the new-chat box. */
  const [projectId, setProjectId] = useState<string | null>(null);
  if (conversationId && projectId) setProjectId(null);
  const { moveTo, write } = useMoveToNewChat(conversationId, attachments.moveTo);

  const unavailable = status?.configured === false;
  const isClosed = unavailable || chat?.read_only === true;
  const canSend = !isClosed && !session.isBusy && !model.busy;

  /** Sent again, the message makes the chat that it was meant to, or the chat gets its model now. */
  function keepChoicesOf(message: Outgoing) {
    if (message.model) model.change(message.model);
    if (message.projectId) setProjectId(message.projectId);
  }

  useReturnedMessages(outbox, conversationId, {
    takeBack(message) {
      drafts.restore(message.text, conversationId);
      attachments.reuse(message.files);
      if (message.skill) pickSkill(message.skill);
      keepChoicesOf(message);
    },
    letGo(message) {
      drafts.takeBack(message.text, conversationId);
      attachments.consume(message.files);
      if (message.skill?.name === skill?.name) pickSkill(null);
    },
  });

  async function send(message: Outgoing) {
    focus();
    await session.send({ ...message, model: message.model ?? model.newChoice });
    // A reply takes a while: who has gone on to something else is left there.
    if (document.activeElement === document.body && getSelection()?.isCollapsed) focus();
  }

  async function queue(message: Outgoing, steer: boolean) {
    session.dismissFailure();
    focus();
    const isRead = !(session.isLoading || session.loadError);
    const { id } = outbox.add(message, conversationId, isRead ? session.messages : undefined);
    await outbox.queue(id, () => line.send(bodyOf(message), steer));
  }

  // Asking for notes takes a while, in which a reply may begin or end.
  const sendDraft = useStableCallback((files: ChatFile[], steer: boolean) => {
    const text = drafts.read(conversationId).trim();
    const message = { text, files, skill, projectId, model: null };
    const waits = session.pending !== null;
    if (!(text || files.length || skill) || !(waits || canSend)) return;
    write('');
    pickSkill(null);
    attachments.consume(files);
    if (!waits) send(message);
    else if (!session.sendEarly(message, steer)) queue(message, steer);
  });

  function submit(steer: boolean) {
    if (line.editing) return void line.save();
    if (attachments.uploading || line.busy || model.busy || isClosed) return;
    notes.prepare((files) => sendDraft(files, steer));
  }

  function takeOver(handoff: ChatHandoff) {
    if (handoff.kind === 'send' && canSend) return void send(handoff);
    drafts.add(handoff.text, null);
    pickSkill(handoff.skill ?? null);
    if (handoff.kind === 'send') {
      attachments.reuse(handoff.files);
      keepChoicesOf(handoff);
    }
    if (handoff.skill || currentDeviceClass() !== 'mobile') focus({ atEnd: true });
  }
  useChatHandoff(conversationId === null, takeOver);

  return {
    line,
    model,
    /** Whether a starter would be sent now. */
    canSend,
    /** Sends a prepared text and leaves the draft as it is. */
    sendStarter(text: string) {
      if (canSend) send({ text, files: [], skill: null, projectId: null, model: null });
    },
    moveTo,
    dropZone: {
      onFiles: attachments.add,
      disabled: isClosed || line.editing !== null || notes.request !== null,
    },
    area: {
      conversationId,
      chat,
      session,
      line,
      model,
      attachments,
      notes,
      skill,
      onSkill: pickSkill,
      onType: write,
      onSubmit: submit,
      unavailable,
      box,
    },
  };
}

/**
 * What came back goes into the box of its chat as soon as that is on view, and out of it again when
 * the server turns out to have it.
 */
function useReturnedMessages(
  outbox: Outbox,
  conversationId: string | null,
  box: { takeBack: (message: SentMessage) => void; letGo: (message: SentMessage) => void },
) {
  const settle = useEffectEvent(() => {
    const next = outbox
      .messages()
      .find(({ chat, state }) => chat === conversationId && /^(unsent|arrived)$/.test(state));
    if (!next) return;
    // Each change calls this again, for the one after it.
    if (next.state === 'unsent') {
      outbox.change(next.id, { state: 'returned' });
      forgetFailedSave(next.id);
      box.takeBack(next);
    } else {
      outbox.forget(next.id);
      box.letGo(next);
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another chat has others.
  useLayoutEffect(() => {
    settle();
    return outbox.subscribe(() => settle());
  }, [outbox, conversationId]);
}

/**
 * What is typed or attached follows a new chat to its id, when the page shows that chat: until then
 * the letters still go into the old box. The text is there before, so that it does not jump.
 */
function useMoveToNewChat(conversationId: string | null, moveFiles: (id: string) => void) {
  const drafts = useChatDrafts();
  const moveFilesNow = useEffectEvent(moveFiles);
  const newId = useRef<string>(undefined);
  useLayoutEffect(() => {
    if (newId.current !== conversationId) return;
    moveFilesNow(newId.current);
    newId.current = undefined;
  }, [conversationId]);

  return {
    moveTo(id: string) {
      newId.current = id;
      drafts.write(id, drafts.read(null));
    },
    write(text: string) {
      drafts.write(conversationId, text);
      if (newId.current) drafts.write(newId.current, text);
    },
  };
}

function useBoxFocus(conversation: number, editedId: string | undefined) {
  const box = useRef<HTMLTextAreaElement>(null);
  const [focus] = useState(() => ({ atEnd = false } = {}) => {
    // In the next frame, when the box has been drawn in its new place.
    requestAnimationFrame(() => {
      box.current?.focus({ preventScroll: true });
      const end = box.current?.value.length ?? 0;
      if (atEnd) box.current?.setSelectionRange(end, end);
    });
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: at every change of conversation
  useEffect(() => {
    if (currentDeviceClass() !== 'mobile') focus({ atEnd: true });
  }, [conversation, focus]);

  const lastEdited = useRef(editedId);
  useEffect(() => {
    if (lastEdited.current !== editedId) focus({ atEnd: true });
    lastEdited.current = editedId;
  }, [editedId, focus]);

  return { box, focus };
}
