/*
 * Writes the sample pages through the notebook's own methods, with a clock set back to give them
 * past dates, then trashes some in a second pass.
 */
import { randomUUID } from 'node:crypto';
import { noteAddress } from '#/apps/notes/records.ts';
import type { Sample } from '../family.ts';
import { Notes } from './notes.ts';
import { samplePages } from './samplePages.ts';

export const writeSampleNotes: Sample = ({ store, now }, userId) => {
  // Ids exist before the pages do, because a text can link to a page further down.
  const ids = new Map(samplePages.map(({ title }) => [title, randomUUID()]));
  const idOf = (title: string) => ids.get(title) ?? randomUUID();
  const linked = (text: string) =>
    text.replace(/\[\[(.+?)\]\]/g, (_link, title) => `[${title}](${noteAddress(idOf(title))})`);
  const notesThen = (daysAgo: number) =>
    new Notes({ store, now: () => new Date(now().getTime() - daysAgo * 86_400_000) }, userId);

  for (const { title, under, icon, color, daysAgo, body, earlier = [] } of samplePages) {
    const id = idOf(title);
    const texts = [...earlier, body].map((text) => text && `${linked(text)}\n`);
    const parent_id = under ? idOf(under) : null;
    const page = { id, parent_id, title, icon: icon ? `icon:${icon}` : null, color: color ?? null };
    for (const [index, text] of texts.entries()) {
      // With three earlier texts and daysAgo 0.03, the texts date from 9.33, 6.23, 3.13 and 0.03
      // days ago.
      const notes = notesThen(daysAgo + (earlier.length - index) * 3.1);
      // The index is also the expected version: text 1 is saved on version 1 and makes version 2.
      if (index === 0) notes.addPage({ ...page, body: text });
      else notes.checkpoint(id, notes.saveDraft(id, { title, body: text }, index).version);
    }
  }
  for (const { title, trashed, daysAgo } of samplePages) {
    if (trashed) notesThen(daysAgo - 1).trash(idOf(title));
  }
};
