import type { QueryClient } from '@tanstack/react-query';
import { ApiError, unlessGone } from '#/api/ApiError.ts';
import { sendErrorText } from '../chatErrorText.ts';
import { chatQueryKeys, type MessageBody } from '../client.ts';
import * as server from './client.ts';
import { isQueuedAs, type WaitingMessage } from './records.ts';

export interface LineState {
  /** Why the last operation failed. */
  notice: string | null;
  busy: boolean;
  /** The server doesn't answer this message while it is being edited. */
  editing: {
    id: string;
    value: string;
    hasChanged: boolean;
    hasFiles: boolean;
    hasSkill: boolean;
  } | null;
}

interface Visit {
  cache: QueryClient;
  user: string | undefined;
  chat: string | null;
  /** Receives the edited text if the message can no longer be changed. */
  giveBack: (text: string, chat: string) => void;
}

/** What was sent or pressed last in each chat: messages keep their order, also when the user comes back. */
const turns = new Map<string, Promise<unknown>>();
const turnOf = (user: string, chat: string) => `${user} ${chat}`;

/** Resolves when everything that was queued in this chat until now has reached the server, or has failed. */
export const whenQueued = async (user: string, chat: string) =>
  void (await turns.get(turnOf(user, chat)));

/** What the user does with one chat's queued messages during one visit, one operation at a time. */
export function createLineOperations({ cache, giveBack, ...ids }: Visit) {
  const user = ids.user ?? '';
  const chat = ids.chat ?? '';
  const listeners = new Set<() => void>();
  let state: LineState = { notice: null, busy: false, editing: null };
  let isOnView = true;

  function set(changed: Partial<LineState>) {
    state = { ...state, ...changed };
    for (const tell of listeners) tell();
  }

  async function run(operation: () => Promise<unknown>): Promise<boolean> {
    if (!user || !chat || state.busy) return false;
    set({ notice: null });
    const done = perform(operation);
    turns.set(turnOf(user, chat), done);
    return done;
  }

  async function perform(operation: () => Promise<unknown>): Promise<boolean> {
    set({ busy: true });
    try {
      await operation();
      return true;
    } catch (failure) {
      set({ notice: sendErrorText(failure) });
      return false;
    } finally {
      const { waiting, activity, conversations } = chatQueryKeys;
      for (const queryKey of [waiting(user, chat), activity(user, chat), conversations(user)]) {
        cache.invalidateQueries({ queryKey });
      }
      set({ busy: false });
      if (!isOnView) dropEdit();
    }
  }

  /** At once, or its buttons could be pressed again. */
  const takeOut = (id: string) =>
    cache.setQueryData<WaitingMessage[]>(chatQueryKeys.waiting(user, chat), (line) =>
      line?.filter((message) => message.id !== id),
    );

  async function endEdit() {
    if (!state.editing) return;
    await server.endWaitingMessageEdit(user, chat, state.editing.id).catch(unlessGone);
    set({ editing: null });
  }

  /** No one would see a failure. The typed text is kept in the chat's box. */
  function dropEdit() {
    if (!state.editing) return;
    const { id, value, hasChanged } = state.editing;
    server.endWaitingMessageEdit(user, chat, id).catch(() => {});
    if (hasChanged) giveBack(value, chat);
    set({ editing: null });
  }

  async function saveEdit() {
    if (!state.editing) return;
    const { id, value } = state.editing;
    try {
      await server.updateWaitingMessage(user, chat, id, value.trim());
      if (state.editing && state.editing.value !== value) {
        // What was typed since is saved next.
        await server.beginWaitingMessageEdit(user, chat, id);
        return;
      }
    } catch (failure) {
      if (isGone(failure)) {
        giveBack(state.editing?.value ?? value, chat);
        set({ editing: null });
      }
      throw failure;
    }
    set({ editing: null });
  }

  const operations = {
    /**
     * Messages wait for their turn. Resolves to whether this one reached the server, which is possible even
     * if the request failed.
     */
    async send(message: MessageBody, steer: boolean): Promise<boolean> {
      if (!user || !chat) return false;
      set({ notice: null });
      let arrivedAnyway = false;
      const queue = async () => {
        const known = cache.getQueryData<WaitingMessage[]>(chatQueryKeys.waiting(user, chat)) ?? [];
        const isNew = ({ id }: WaitingMessage) => !known.some((before) => before.id === id);
        try {
          await (steer ? server.steerChatReply : server.addWaitingMessage)(user, chat, message);
        } catch (failure) {
          const line = await server.listWaitingMessages(user, chat).catch(() => []);
          arrivedAnyway = line.some((queued) => isNew(queued) && isQueuedAs(queued, message));
          throw failure;
        }
      };
      const sent = whenQueued(user, chat).then(() => perform(queue));
      // The next one may read the same, so this one's id must be known by then.
      const queryFn = () => server.listWaitingMessages(user, chat);
      const line = { queryKey: chatQueryKeys.waiting(user, chat), queryFn };
      const isKnown = sent.finally(() => cache.fetchQuery(line).catch(() => {}));
      turns.set(turnOf(user, chat), isKnown);
      return (await sent) || arrivedAnyway;
    },
    sendNow: ({ id }: WaitingMessage) =>
      run(async () => {
        if (state.editing?.id === id) {
          await saveEdit();
          // Without the lock, it may already be being answered.
          await server.sendWaitingMessageNow(user, chat, id).catch(unlessGone);
        } else await server.sendWaitingMessageNow(user, chat, id);
        takeOut(id);
      }),
    remove: ({ id }: WaitingMessage) =>
      run(async () => {
        await server.deleteWaitingMessage(user, chat, id).catch(unlessGone);
        takeOut(id);
        if (state.editing?.id === id) set({ editing: null });
      }),
    edit: ({ id }: WaitingMessage) =>
      run(async () => {
        if (state.editing?.id === id) return;
        await endEdit();
        const { content, files, skill } = await server.beginWaitingMessageEdit(user, chat, id);
        const had = { hasFiles: !!files?.length, hasSkill: !!skill };
        set({ editing: { id, value: content, hasChanged: false, ...had } });
      }),
    setEditValue(value: string) {
      if (state.editing) set({ editing: { ...state.editing, value, hasChanged: true } });
    },
    cancel: () => run(endEdit),
    save: () => run(saveEdit),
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
    },
    /** Waits for a running operation, which may still need the lock or take one. */
    leave() {
      isOnView = false;
      if (!state.busy) dropEdit();
    },
  };
}

const isGone = (failure: unknown) => failure instanceof ApiError && failure.status === 404;
