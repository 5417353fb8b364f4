/*
 * Creates a notebook page from a chat message. The rest of the first line after the request
 * becomes the title and any lines below it the body, and the finished step links to the new page.
 * A request without a topic is answered with a question, and nothing is created.
 */
import { longestTitle } from '#/apps/notes/records.ts';
import { capitalised } from '#/ui/kit/texts.ts';
import { Notes } from '../../notes/notes.ts';
import { call, type Script, say, think } from '../script.ts';

/**
 * The topic is optional, so that a bare "Write a page" is recognised too.
 */
const request =
  /\b(?:write|make|create|start) (?:me )?a (?:page|note)\b(?:\s*(?:about|on|called|:)\s*(.+))?/is;

/** Really creates a page: the first line is its title, the rest its text. */
export const writePage: Script = {
  example: 'Write a page about the balcony',
  fits: ({ text }) => request.test(text),
  *reply({ services, owner, text }) {
    const [topic = '', ...lines] = request.exec(text)?.[1]?.split('\n') ?? [];
    // Drops one closing full stop or exclamation mark, then cuts to the longest title allowed.
    const name = topic.trim().replace(/[.!]$/, '').slice(0, longestTitle);
    if (!name) {
      yield say(
        'Gladly. Tell me “Write a page about …”, with its text below if you have one. What is it about?',
      );
      return;
    }
    const title = capitalised(name);
    // Without further lines the page starts with three empty sections.
    const body =
      lines.join('\n').trim() || '## What I know\n\n## Open questions\n\n## Next steps\n';
    yield think('A new page at the top of the notebook, where it is easy to find and to move.');
    const step = yield call('create_note', { title, body }, () => {
      const { id } = new Notes(services, owner).addPage({ title, body });
      const href = `/notes/documents/${id}`;
      return { output: { id, title }, item: { kind: 'note', action: 'created', id, title, href } };
    });
    yield say(
      step?.item ? `“${title}” is in your notebook.` : `I could not write the page. ${step?.error}`,
    );
  },
};
