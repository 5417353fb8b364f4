import { useQueryClient } from '@tanstack/react-query';
import {
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { currentDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { isFocusFree } from '#/ui/kit/whenDrawn.ts';
import { useAttachments } from '../attachments/useAttachments.ts';
import { usePictureNotePrompts } from '../attachments/usePictureNotePrompts.ts';
import { bodyOf, useChatStatus } from '../client.ts';
import { firstWords } from '../firstWords.ts';
import { useChatModelChoice } from '../models/useChatModelChoice.ts';
import type { ChatSession } from '../records.ts';
import type { SessionController } from '../sessionController.ts';
import type { ChatHandoff, Outgoing, PickedSkill } from '../shared/handoff.ts';
import { useChatHandoff } from '../useChatHandoff.ts';
import { isQueuedAs, type WaitingMessage } from '../waiting/records.ts';
import { useWaitingLine } from '../waiting/useWaitingLine.ts';
import { useChatDrafts } from './chatDrafts.ts';
import { forgetReport, type Outbox, type SentMessage, useOutbox } from './outbox.ts';

interface Shown {
  /** Null on the new-chat page. */
  conversationId: string | null;
  chat: ChatSession | undefined;
  session: SessionController;
}

/** Takes a message from a conversation's box to the server, and back if it could not be sent. */
export function useComposer({ conversationId, chat, session }: Shown) {
  const status = useChatStatus().data;
  const drafts = useChatDrafts();
  const outbox = useOutbox();
  const [picked, setPicked] = useState<{ key: number; skill: PickedSkill | null }>();
  // A skill belongs to the conversation that it was picked for, and is dropped when the user leaves it.
  const skill = picked?.key === session.key ? picked.skill : null;
  const pickSkill = (next: PickedSkill | null) => setPicked({ key: session.key, skill: next });
  const attachments = useAttachments(conversationId);
  const notes = usePictureNotePrompts(attachments, session.key);
  const model = useChatModelChoice(chat, conversationId, status?.default_thinking);
  const waiting = useWaitingLine(conversationId, session.pending !== null);
  const line = {
    ...waiting,
    messages: useWithUnqueued(waiting.messages, outbox, conversationId, session),
  };
  const { box, focus } = useBoxFocus(session.key, line.editing?.id);
  const { moveTo, write } = useMoveToNewChat(conversationId, attachments.moveTo);

  const unavailable = status?.configured === false;
  const isClosed = unavailable || chat?.read_only === true;
  // If another device's reply turns out to be running, the server queues the message.
  const canSend = !isClosed && session.pending === null;

  useReturnedMessages(outbox, conversationId, {
    takeBack(message) {
      drafts.restore(message.text, conversationId, outbox.returnedBefore(message));
      attachments.reuse(message.files);
      if (message.skill) pickSkill(message.skill);
      if (message.model) model.change(message.model);
      if (message.reason) session.tellUnsent(message.reason);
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
    // A reply takes a while: don't move the focus if the user has moved on.
    if (document.activeElement === document.body && getSelection()?.isCollapsed) focus();
  }

  // A reply may begin or end while the user is asked for notes.
  const sendDraft = useStableCallback((files: ChatFile[], steer: boolean) => {
    const text = drafts.read(conversationId).trim();
    const projectId = outbox.projectOf(conversationId);
    const message = { text, files, skill, projectId, model: null };
    if (!(text || files.length || skill) || isClosed) return;
    write('');
    focus();
    pickSkill(null);
    attachments.consume(files);
    sendInTurn(message, session.pending !== null, steer);
  });

  function sendInTurn(message: Outgoing, waits: boolean, steer = false) {
    if (waits) session.queue(message, steer);
    else void send(message);
  }

  function submit(steer: boolean) {
    if (line.editing) return void line.save();
    if (attachments.uploading || isClosed) return;
    notes.prepare((files) => sendDraft(files, steer));
  }

  function takeOver(handoff: ChatHandoff) {
    if (handoff.kind === 'send' && canSend) return void send(handoff);
    drafts.add(handoff.text, null);
    pickSkill(handoff.skill ?? null);
    if (handoff.kind === 'send') {
      attachments.reuse(handoff.files);
      if (handoff.model) model.change(handoff.model);
    }
    if (handoff.skill || currentDeviceClass() !== 'mobile') focus({ atEnd: true });
  }
  const takeFirstWords = useEffectEvent((wereLeft: boolean) => {
    const { sent, typed, chat, wasLeft } = firstWords;
    if (wasLeft !== wereLeft) return;
    Object.assign(firstWords, { sent: [], typed: '', wasLeft: false });
    if (wasLeft || isClosed) return drafts.restore([...sent, typed].join('\n\n').trim(), chat);
    for (const [place, text] of sent.entries()) {
      const message = { text: text.trim(), files: [], skill: null, projectId: null, model: null };
      sendInTurn(message, place > 0 || session.pending !== null);
    }
    if (typed) write(drafts.read(conversationId) + typed);
  });
  useEffect(() => takeFirstWords(true), []);
  useChatHandoff(conversationId === null, takeOver);
  // They continue what was handed over.
  useEffect(() => takeFirstWords(false), []);

  return {
    line,
    model,
    /** Whether a starter can be sent now. */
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
      onType(text: string) {
        write(text);
        // With what was returned to the box.
        if (!text) outbox.takeReturned({ text }, conversationId);
      },
      onSubmit: submit,
      unavailable,
      box,
    },
  };
}

/** The queued messages, and those that are on their way there. */
function useWithUnqueued(
  queued: WaitingMessage[],
  outbox: Outbox,
  conversationId: string | null,
  { pending }: SessionController,
): WaitingMessage[] {
  const sent = useSyncExternalStore(outbox.subscribe, outbox.messages);
  // The first messages of another new chat may still be without its id.
  if (!(conversationId || pending)) return queued;
  const unqueued = sent.filter(
    (one) =>
      one.waits &&
      one.state === 'sent' &&
      one.chat === conversationId &&
      !queued.some(
        (known) => one.queuedBefore?.includes(known.id) === false && isQueuedAs(known, bodyOf(one)),
      ),
  );
  return [
    ...queued,
    ...unqueued.map(({ id, text, files, skill }) => ({
      id: `new-${id}`,
      content: text,
      files,
      skill: skill?.name ?? null,
    })),
  ];
}

/**
 * Puts returned messages into the box of their chat as soon as that is on screen, and removes them
 * again if the server turns out to have them.
 */
function useReturnedMessages(
  outbox: Outbox,
  conversationId: string | null,
  box: { takeBack: (message: SentMessage) => void; letGo: (message: SentMessage) => void },
) {
  const cache = useQueryClient();
  const settle = useEffectEvent(() => {
    const next = outbox
      .messages()
      .find(({ chat, state }) => chat === conversationId && /^(unsent|arrived)$/.test(state));
    if (!next) return;
    // Each change calls this again, for the next message.
    if (next.state === 'unsent') {
      outbox.change(next.id, { state: 'returned' });
      forgetReport(cache, next.id);
      box.takeBack(next);
    } else {
      outbox.forget(next.id);
      box.letGo(next);
    }
  });
  useLayoutEffect(() => {
    settle();
    outbox.takeOver(conversationId);
    return outbox.subscribe(() => settle());
  }, [outbox, conversationId]);
}

/**
 * Moves what is typed or attached to a new chat's id once the page shows that chat: until then the
 * user is still typing into the old box. The text is copied beforehand, so that it doesn't flicker.
 */
function useMoveToNewChat(conversationId: string | null, moveFiles: (id: string) => void) {
  const drafts = useChatDrafts();
  const moveFilesNow = useEffectEvent(moveFiles);
  const newId = useRef<string>(undefined);
  useLayoutEffect(() => {
    if (newId.current && newId.current === conversationId) moveFilesNow(newId.current);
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
  const [{ focus, focusNow }] = useState(() => {
    const focusNow = ({ atEnd = false } = {}) => {
      box.current?.focus({ preventScroll: true });
      const end = box.current?.value.length ?? 0;
      if (atEnd) box.current?.setSelectionRange(end, end);
    };
    return {
      focusNow,
      focus: (where?: { atEnd: boolean }) => {
        focusNow(where);
        // Also when the box has been rendered in its new place.
        requestAnimationFrame(() => focusNow(where));
      },
    };
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: at every change of conversation
  useEffect(() => {
    if (currentDeviceClass() === 'mobile') return;
    const begin = () => isFocusFree() && focusNow({ atEnd: true });
    begin();
    // A dialog that has led here gives the focus back to its button.
    requestAnimationFrame(begin);
  }, [conversation, focusNow]);

  const lastEdited = useRef(editedId);
  useEffect(() => {
    if (lastEdited.current !== editedId) focus({ atEnd: true });
    lastEdited.current = editedId;
  }, [editedId, focus]);

  return { box, focus };
}
