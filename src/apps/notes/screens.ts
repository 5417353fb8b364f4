export { NotebookPage } from './home/NotebookPage.tsx';
export { NoteFolderRedirect, NotesLayout } from './NotesLayout.tsx';
export { NoteRoute } from './page/NoteRoute.tsx';
export { DrawerNotesPanel } from './tree/DrawerNotesPanel.tsx';
export { NotesSidebar } from './tree/NotesSidebar.tsx';
export { NotesTrashPage } from './tree/NotesTrashPage.tsx';
