import type { QueryClient } from '@tanstack/react-query';
import { ApiError, unlessGone } from '#/api/ApiError.ts';
import { idsIn } from '#/api/recognition.ts';
import { reportFailure } from '#/api/saves.ts';
import { gotNoAnswer } from '#/api/senders.ts';
import { unsavedId } from '#/platform/randomId.ts';
import { sendErrorText } from '../chatErrorText.ts';
import { chatQueryKeys, getChatActivity, type MessageBody } from '../client.ts';
import type { ChatDrafts } from '../composer/chatDrafts.ts';
import type { ChatActivity } from '../records.ts';
import * as server from './client.ts';
import { isQueuedAs, type WaitingMessage } from './records.ts';

/** A queued message in the box. The server doesn't answer it meanwhile. */
interface Edited {
  id: string;
  value: string;
  hasChanged: boolean;
  hasFiles: boolean;
  hasSkill: boolean;
}

export interface LineState {
  /** Why the last operation failed. */
  notice: string | null;
  editing: Edited | null;
  /** What the user has made of messages, by id, until the server has it: the new text, or null without one. */
  ahead: Readonly<Record<string, string | null>>;
}

/** The line with what the user has made of its messages. */
export const withAhead = (line: WaitingMessage[], ahead: LineState['ahead']): WaitingMessage[] =>
  line.flatMap((message) => {
    const content = ahead[message.id];
    return content === null ? [] : { ...message, ...(content !== undefined && { content }) };
  });

interface Visit {
  cache: QueryClient;
  user: string | undefined;
  chat: string | null;
  /** Here goes an edited text whose message can no longer be changed. */
  drafts: Pick<ChatDrafts, 'read' | 'restore'>;
}

/** What was sent or pressed last in each chat: messages keep their order, also when the user comes back. */
const turns = new Map<string, Promise<unknown>>();
const turnOf = (user: string, chat: string) => `${user} ${chat}`;

/** Resolves when everything that was queued in this chat until now has reached the server, or has failed. */
export const whenQueued = async (user: string, chat: string) =>
  void (await turns.get(turnOf(user, chat)));

/** The lines on view: what fails is told there, also if it was sent during an earlier visit. */
const onView = new Map<string, (changed: Partial<LineState>) => void>();

/**
 * What the user does with one chat's queued messages during one visit. Each operation shows at once, and is
 * sent when those before it have ended.
 */
export function createLineOperations({ cache, drafts, ...ids }: Visit) {
  const user = ids.user ?? '';
  const chat = ids.chat ?? '';
  const listeners = new Set<() => void>();
  let state: LineState = { notice: null, editing: null, ahead: {} };
  let isOnView = true;

  function set(changed: Partial<LineState>) {
    state = { ...state, ...changed };
    for (const tell of listeners) tell();
  }

  const report = (notice: string | null) => (onView.get(turnOf(user, chat)) ?? set)({ notice });

  async function run(operation: () => Promise<unknown>): Promise<boolean> {
    if (!user || !chat) return false;
    report(null);
    const done = whenQueued(user, chat).then(() => perform(operation));
    turns.set(turnOf(user, chat), done);
    return done;
  }

  async function perform(operation: () => Promise<unknown>): Promise<boolean> {
    try {
      await operation();
      return true;
    } catch (failure) {
      report(sendErrorText(failure));
      return false;
    } finally {
      const { waiting, activity, conversations } = chatQueryKeys;
      for (const queryKey of [waiting(user, chat), activity(user, chat), conversations(user)]) {
        cache.invalidateQueries({ queryKey });
      }
    }
  }

  const readLine = () =>
    cache.fetchQuery({
      queryKey: chatQueryKeys.waiting(user, chat),
      queryFn: () => server.listWaitingMessages(user, chat),
    });

  /** Reads the line after an operation. If that fails, it shows at least what was `done`. */
  const readAfter = (done: ((line: WaitingMessage[]) => WaitingMessage[]) | false) =>
    readLine().catch(() => {
      const { waiting } = chatQueryKeys;
      if (done)
        cache.setQueryData<WaitingMessage[]>(waiting(user, chat), (line = []) => done(line));
    });

  /** Of the messages that wait, and of those that the running reply reads. */
  function knownIds(): string[] {
    const line = cache.getQueryData<WaitingMessage[]>(chatQueryKeys.waiting(user, chat));
    const activity = cache.getQueryData<ChatActivity>(chatQueryKeys.activity(user, chat));
    return idsIn([...(line ?? []), ...(activity?.steered ?? [])]);
  }

  /** If no answer comes, a message that has left the line was sent. */
  const sendNow = (id: string) =>
    server.sendWaitingMessageNow(user, chat, id).catch(async (failure) => {
      const isLeft = (line: WaitingMessage[]) => line.some((message) => message.id === id);
      if (!gotNoAnswer(failure) || isLeft(await server.listWaitingMessages(user, chat)))
        throw failure;
    });

  /** Shows what becomes of a message until the line says so. */
  async function showAhead(id: string, text: string | null, operation: () => Promise<unknown>) {
    set({ ahead: { ...state.ahead, [id]: text } });
    const isDone = await run(operation);
    await readAfter(isDone && ((line) => withAhead(line, { [id]: text })));
    const { [id]: shown, ...others } = state.ahead;
    // More may have been done to it since.
    if (shown === text) set({ ahead: others });
    return isDone;
  }

  /** Takes the edited message out of the box, which then shows the chat's `draft` again. */
  function endEdit() {
    const { editing } = state;
    if (editing) set({ editing: null });
    return editing && { ...editing, draft: drafts.read(chat) };
  }

  const unlock = ({ id }: Pick<Edited, 'id'>) =>
    run(() => server.endWaitingMessageEdit(user, chat, id).catch(unlessGone));

  /** The typed text is kept in the chat's box. */
  function dropEdit() {
    const edited = endEdit();
    if (!edited) return;
    void unlock(edited);
    if (edited.hasChanged) drafts.restore(edited.value, chat);
  }

  /** If that fails, the text is in the box again. If the user has typed there since, the shell has it. */
  async function update({ draft, ...edited }: Edited & { draft: string }) {
    const { id, value } = edited;
    const save = () => server.updateWaitingMessage(user, chat, id, value.trim());
    try {
      await save();
    } catch (failure) {
      if (isGone(failure)) drafts.restore(value, chat);
      else if (isOnView && (state.editing || drafts.read(chat) !== draft)) {
        const message = 'Your change of a waiting message wasn’t saved.';
        reportFailure(cache, failure, { source: id, message, text: value }, save);
        void unlock(edited);
      } else {
        set({ editing: edited });
        if (!isOnView) dropEdit();
      }
      throw failure;
    }
  }

  const operations = {
    /**
     * Messages wait for their turn. Resolves to whether this one reached the server, which is possible even
     * if the request failed: then the line shows it. `onTurn` is given the ids that wait by then, and returns
     * those of its first turn.
     */
    async send(
      message: MessageBody,
      steer: boolean,
      onTurn = (queued: string[]) => queued,
    ): Promise<boolean> {
      if (!user || !chat) return false;
      report(null);
      let arrivedAnyway = false;
      const queue = async () => {
        const queued = knownIds();
        const known = onTurn(queued);
        const hasArrived = async () => {
          const line = await server.listWaitingMessages(user, chat);
          const { steered } = await getChatActivity(user, chat);
          return [...line, ...steered].some(
            (one) => !known.includes(one.id) && isQueuedAs(one, message),
          );
        };
        if (known !== queued && (await hasArrived())) return;
        try {
          await (steer ? server.steerChatReply : server.addWaitingMessage)(user, chat, message);
        } catch (failure) {
          arrivedAnyway = await hasArrived().catch(() => false);
          throw failure;
        }
      };
      const sent = whenQueued(user, chat).then(() => perform(queue));
      // The next one may read the same, so this one's id must be known by then.
      const { content, skill = null } = message;
      const queued = { id: unsavedId(), content, skill };
      const isKnown = sent.then((isSent) =>
        readAfter(isSent && !steer && ((line) => [...line, queued])),
      );
      turns.set(turnOf(user, chat), isKnown);
      const hasArrived = (await sent) || arrivedAnyway;
      if (hasArrived) await isKnown;
      return hasArrived;
    },
    sendNow({ id }: WaitingMessage) {
      const edited = state.editing?.id === id ? endEdit() : null;
      return showAhead(id, null, async () => {
        if (!edited) return sendNow(id);
        await update(edited);
        // Without the lock, it may already be being answered.
        return sendNow(id).catch(unlessGone);
      });
    },
    remove({ id }: WaitingMessage) {
      if (state.editing?.id === id) endEdit();
      return showAhead(id, null, () =>
        server.deleteWaitingMessage(user, chat, id).catch(unlessGone),
      );
    },
    async edit({ id, content, files, skill }: WaitingMessage): Promise<boolean> {
      if (state.editing?.id === id) return true;
      dropEdit();
      const had = { hasFiles: !!files?.length, hasSkill: !!skill };
      set({ editing: { id, value: content, hasChanged: false, ...had } });
      return run(async () => {
        const isOpen = () => state.editing?.id === id;
        try {
          const { content: value } = await server.beginWaitingMessageEdit(user, chat, id);
          // It may have been changed elsewhere.
          const { editing } = state;
          if (isOpen() && editing?.hasChanged === false) set({ editing: { ...editing, value } });
        } catch (failure) {
          const edited = isOpen() ? endEdit() : null;
          if (edited?.hasChanged) drafts.restore(edited.value, chat);
          // It may be locked all the same, which would hold up the whole line.
          if (gotNoAnswer(failure)) void unlock({ id });
          throw failure;
        }
      });
    },
    setEditValue(value: string) {
      if (state.editing) set({ editing: { ...state.editing, value, hasChanged: true } });
    },
    async cancel(): Promise<boolean> {
      const edited = endEdit();
      return !edited || unlock(edited);
    },
    async save(): Promise<boolean> {
      const edited = endEdit();
      if (!edited) return true;
      return showAhead(edited.id, edited.value.trim(), () => update(edited));
    },
  };

  const leave = () => {
    isOnView = false;
    onView.delete(turnOf(user, chat));
    dropEdit();
  };

  return {
    operations,
    state: () => state,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    arrive() {
      isOnView = true;
      onView.set(turnOf(user, chat), set);
    },
    leave,
    /** The page is being closed: nothing can wait for its turn any more. */
    close() {
      const { editing } = state;
      if (editing) server.endWaitingMessageEdit(user, chat, editing.id).catch(() => {});
      leave();
    },
  };
}

const isGone = (failure: unknown) => failure instanceof ApiError && failure.status === 404;
