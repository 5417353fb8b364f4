/*
 * Describes Notes to the app shell: its entry, routes, widget, search, sidebar and phone sheet.
 * Screens, the widget, senders and search sit behind dynamic imports, so their code isn't part of
 * what loads with this description. The two sheet hooks are imported directly, because the shell
 * needs them as plain functions.
 */
import { BookOpen } from 'lucide-react';
import { type App, isUnderPath } from '#/ui/app/app.ts';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { NoteRoute, screen } from './lazyScreens.ts';
import { useFirstLevels, useLevelTitle } from './tree/sheetLevels.ts';

const widget = lazyScreens(() => import('./widgets.ts'));

export const notes: App = {
  entries: [
    {
      id: 'notes',
      label: 'Notes',
      path: '/notes',
      icon: BookOpen,
      fillsWindow: () => true,
      // Refused for paths under the documents only; the start screen and the trash still allow it.
      refusesPull: (path) => isUnderPath(path, '/notes/documents'),
    },
  ],
  routes: [
    {
      path: 'notes',
      Component: screen('NotesLayout'),
      children: [
        { index: true, Component: screen('NotebookPage') },
        { path: 'folders/:folderId', Component: screen('NoteFolderRedirect') },
        { path: 'documents/:documentId', Component: NoteRoute },
        { path: 'trash', Component: screen('NotesTrashPage') },
      ],
    },
  ],
  widgets: [
    {
      id: 'notes/recent-pages',
      app: 'notes',
      name: 'Recent pages',
      w: 6,
      h: 4,
      height: 'list',
      actions: ['New page'],
      Content: widget('RecentPagesWidget'),
    },
  ],
  // The same module as the screens, so asking for the senders loads those too.
  senders: () => import('./screens.ts'),
  search: async () => (await import('./search.tsx')).notesSearch,
  shell: {
    sidebar: { under: '/notes', Content: screen('NotesSidebar') },
    phoneSheet: {
      kind: 'notes',
      under: '/notes',
      buttonLabel: 'Pages',
      title: 'Notes pages',
      useFirstLevels,
      useLevelTitle,
      Panel: screen('DrawerNotesPanel'),
    },
  },
};
