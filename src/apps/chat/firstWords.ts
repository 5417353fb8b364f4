/**
 * What was typed before Chat's code had arrived: the messages that Enter has ended, and the rest. The message box goes
 * on with it. Who has left the chat meanwhile finds it there as a draft.
 */
export const firstWords = {
  sent: [] as string[],
  typed: '',
  /** The id of that chat, if it isn't a new one. */
  chat: null as string | null,
  wasLeft: false,
};
