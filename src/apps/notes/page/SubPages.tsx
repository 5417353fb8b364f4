/*
 * Shows the child pages of a page as links, with a button that adds another. The children come
 * from the listed notebook, while failed creations come from the saves for this parent, so a
 * failure can be shown and repeated here whichever screen started it.
 */
import { useQueryClient } from '@tanstack/react-query';
import { Plus } from 'lucide-react';
import { memo } from 'react';
import { Link } from 'react-router';
import { repeat } from '#/api/saves.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useNewNotesUnder } from '../client.ts';
import { NoteIcon } from '../NoteIcon.tsx';
import { listChildNotes, noPages } from '../notebook.ts';
import { notePath } from '../paths.ts';
import { useListedNotebook } from '../useListedNotebook.ts';
import { useNewNotePage } from '../useNewNotePage.ts';
import styles from './NotePage.module.css';

export const SubPages = memo(function SubPages({ id }: { id: string }) {
  // Until the notebook is read, the empty fallback gives a summary without a number; three
  // children make it "Sub-pages (3)".
  const children = listChildNotes(useListedNotebook().data ?? noPages, id);
  const newPage = useNewNotePage();
  const cache = useQueryClient();
  // Each creation is passed on with its own error, but they share one notice, and its retry
  // repeats the whole list.
  const creations = useNewNotesUnder(id);
  // A child whose id is still unsaved is listed but inert, so its link can't be clicked or focused
  // yet.
  return (
    <Disclosure summary={children.length ? `Sub-pages (${children.length})` : 'Sub-pages'}>
      <fieldset className={classes(styles.chips, styles.subPages)} aria-label="Sub-pages">
        {children.map((page) => (
          <Link
            key={page.id}
            to={notePath(page.id)}
            className={styles.chip}
            inert={isUnsaved(page.id)}
          >
            <NoteIcon page={page} />
            {page.name}
          </Link>
        ))}
        <Button variant="ghost" size="sm" onClick={() => newPage({ parentId: id })}>
          <Plus size={16} aria-hidden="true" />
          Sub-page
        </Button>
        <SaveFailure
          withoutReason
          saving={creations.map((save) => ({ error: save.state.error, lastSave: save }))}
          again={() => creations.map((save) => repeat(cache, save))}
        >
          Could not create a sub-page.
        </SaveFailure>
      </fieldset>
    </Disclosure>
  );
});
