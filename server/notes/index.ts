import type { Family } from '../family.ts';
import { notesRoutes } from './routes.ts';
import { writeSampleNotes } from './sample.ts';

/** A tree of Markdown pages with their links, revisions and trash. */
export const notes: Family = {
  routes: { kb: [notesRoutes] },
  samples: { notes: writeSampleNotes },
};
