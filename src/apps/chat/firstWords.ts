/** What was typed before Chat's code had arrived. The message box goes on with it. */
export const firstWords = { typed: '' };
