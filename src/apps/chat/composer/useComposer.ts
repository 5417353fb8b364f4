import {
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { ModelChoice } from '#/api/chatModels.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { currentDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useAttachments } from '../attachments/useAttachments.ts';
import { usePictureNotePrompts } from '../attachments/usePictureNotePrompts.ts';
import { useChatStatus } from '../client.ts';
import { useChatModelChoice } from '../models/useChatModelChoice.ts';
import type { ChatSession } from '../records.ts';
import type { SessionController } from '../sessionController.ts';
import type { ChatHandoff, PickedSkill } from '../shared/handoff.ts';
import { useChatHandoff } from '../useChatHandoff.ts';
import { useWaitingLine } from '../waiting/useWaitingLine.ts';
import { useChatDrafts } from './chatDrafts.ts';

interface Conversation {
  /** Null on the new-chat page. */
  conversationId: string | null;
  chat: ChatSession | undefined;
  session: SessionController;
}

interface Message {
  text: string;
  files: ChatFile[];
  skill: PickedSkill | null;
  model?: ModelChoice | null;
  projectId?: string | null;
}

/** The way of a message out of a conversation's box, and back into it when it could not be sent. */
export function useComposer({ conversationId, chat, session }: Conversation) {
  const status = useChatStatus().data;
  const drafts = useChatDrafts();
  const [skill, pickSkill] = usePickedSkill(conversationId);
  const attachments = useAttachments(conversationId);
  const notes = usePictureNotePrompts(attachments);
  const model = useChatModelChoice(chat, conversationId, status?.default_thinking);
  const line = useWaitingLine(conversationId, session.pending !== null, drafts.restore);
  const { box, focus } = useBoxFocus(conversationId, line.editing?.id);
  /** Of a first message that has come back into the new-chat box. */
  const [projectId, setProjectId] = useState<string | null>(null);
  if (conversationId && projectId) setProjectId(null);
  const moveTo = useMoveToNewChat(conversationId, box, attachments.moveTo);

  const unavailable = status?.configured === false;
  const isClosed = unavailable || chat?.read_only === true;
  const canSend = !isClosed && !session.isBusy && !model.busy;

  function giveBack(message: Message, chatId: string | null) {
    drafts.restore(message.text, chatId);
    attachments.restore(message.files, chatId);
    if (message.skill) pickSkill(message.skill, chatId);
    if (chatId === null) keepChoicesOf(message);
  }

  /** Sent again, the message makes the chat that it was meant to. */
  function keepChoicesOf(message: Message) {
    if (message.model) model.change(message.model);
    if (message.projectId) setProjectId(message.projectId);
  }

  async function send(message: Message) {
    const { text, files } = message;
    focus();
    const choice = message.model ?? model.newChoice;
    const result = await session.send(text, choice, message.projectId, files, message.skill);
    if (!result.sent && result.restoreDraft) giveBack(message, result.conversationId);
    // A reply takes a while: who has gone on to something else is left there.
    if (document.activeElement === document.body && getSelection()?.isCollapsed) focus();
  }

  async function queue(message: Message, steer: boolean) {
    session.dismissFailure();
    focus();
    const file_ids = message.files.map(({ id }) => id);
    const body = { content: message.text, file_ids, skill: message.skill?.name };
    if (!(await line.send(body, steer))) giveBack(message, conversationId);
  }

  // Asking for notes takes a while, in which a reply may begin or end.
  const sendDraft = useLatest((files: ChatFile[], steer: boolean) => {
    const message = { text: drafts.read(conversationId).trim(), files, skill, projectId };
    const waits = session.pending !== null && conversationId !== null;
    if (!(message.text || files.length || skill) || !(waits || canSend)) return;
    drafts.write(conversationId, '');
    pickSkill(null);
    attachments.consume(files);
    if (waits) queue(message, steer);
    else send(message);
  });

  function submit(steer: boolean) {
    if (line.editing) return void line.save();
    if (attachments.uploading || line.busy || model.busy || isClosed) return;
    notes.prepare((files) => sendDraft.current(files, steer));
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
      if (canSend) send({ text, files: [], skill: null });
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
      onSkill: (picked: PickedSkill | null) => pickSkill(picked),
      onSubmit: submit,
      unavailable,
      box,
    },
  };
}

/** A skill belongs to the chat that it was picked for, and is dropped when that chat is left. */
function usePickedSkill(conversationId: string | null) {
  const [picked, setPicked] = useState(() => new Map<string | null, PickedSkill | null>());
  const pick = (skill: PickedSkill | null, chat = conversationId) =>
    setPicked((before) => new Map(before).set(chat, skill));
  const [shown, setShown] = useState(conversationId);
  if (shown !== conversationId) {
    setShown(conversationId);
    pick(null, shown);
  }
  return [picked.get(conversationId) ?? null, pick] as const;
}

/**
 * What is typed or attached follows a new chat to its id, and so does the focus. Only when the page
 * shows that chat: until then the letters still go into the old box.
 */
function useMoveToNewChat(
  conversationId: string | null,
  box: RefObject<HTMLTextAreaElement | null>,
  moveFiles: (id: string) => void,
) {
  const drafts = useChatDrafts();
  const moveFilesNow = useEffectEvent(moveFiles);
  const move = useRef<{ id: string; withFocus: boolean }>(null);
  useLayoutEffect(() => {
    if (move.current?.id !== conversationId) return;
    drafts.add(drafts.read(null), conversationId);
    moveFilesNow(move.current.id);
    if (move.current.withFocus) box.current?.focus({ preventScroll: true });
    move.current = null;
  }, [conversationId, drafts, box]);

  return (id: string) => {
    move.current = { id, withFocus: document.activeElement === box.current };
  };
}

function useBoxFocus(conversationId: string | null, editedId: string | undefined) {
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
  }, [conversationId, focus]);

  const lastEdited = useRef(editedId);
  useEffect(() => {
    if (lastEdited.current !== editedId) focus({ atEnd: true });
    lastEdited.current = editedId;
  }, [editedId, focus]);

  return { box, focus };
}

function useLatest<Value>(value: Value) {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
