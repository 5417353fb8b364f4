import { Suspense, useState } from 'react';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';

const ProjectEditorDialog = lazyScreen(
  async () => (await import('./ProjectEditorDialog.tsx')).ProjectEditorDialog,
);

/** For a "New project" button: what it calls, and the dialog to draw beside it. */
export function useNewProject(onSaved?: (id: string) => void) {
  const [isOpen, setOpen] = useState(false);
  return {
    open: () => setOpen(true),
    dialog: isOpen && (
      <ErrorBoundary>
        <Suspense>
          <ProjectEditorDialog onSaved={onSaved} onClose={() => setOpen(false)} />
        </Suspense>
      </ErrorBoundary>
    ),
  };
}
