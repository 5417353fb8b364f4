import { useState } from 'react';
import { lazyScreen, useIsHere } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';

const ProjectEditorDialog = lazyScreen(
  async () => (await import('./ProjectEditorDialog.tsx')).ProjectEditorDialog,
);

/** For a "New project" button: the function it calls, whether it can, and the dialog to render beside it. */
export function useNewProject(onSaved?: (id?: string) => void) {
  const [isOpen, setOpen] = useState(false);
  return {
    open: () => setOpen(true),
    canOpen: useIsHere(ProjectEditorDialog),
    dialog: isOpen && (
      <OverPage onClose={() => setOpen(false)}>
        <ProjectEditorDialog onSaved={onSaved} onClose={() => setOpen(false)} />
      </OverPage>
    ),
  };
}
