/*
 * Answers a message with attachments: looks up the text stored for each file, shows each reading
 * as a step, then sums all files up in one list.
 */
import { fileSizeLine } from '#/ui/files/records.ts';
import { excerpt } from '../chats.ts';
import { chatFilesOf } from '../files.ts';
import { call, type Script, say } from '../script.ts';

/** Describes what the server found in each attached file. */
export const readFiles: Script = {
  fits: ({ files }) => files.length > 0,
  *reply({ services, owner, files }) {
    const lines = [];
    for (const file of files) {
      // A file without a stored record gets empty text here, so it is reported as holding none
      // instead of stopping the reply.
      const text = chatFilesOf(services.store, owner).get(file.id)?.page_texts.join('\n\n') ?? '';
      yield call('read', { path: file.path }, () => ({ output: text.slice(0, 4000) }));
      const found = text.trim() ? `It begins: “${excerpt(text, 120)}”` : 'It holds no text.';
      lines.push(`- **${file.name}** (${fileSizeLine(file)}). ${found}`);
    }
    yield say(`This is what arrived:\n\n${lines.join('\n')}`);
  },
};
