import { Plus } from 'lucide-react';
import { memo } from 'react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { NoteIcon } from '../NoteIcon.tsx';
import { listChildNotes, noPages } from '../notebook.ts';
import { notePath } from '../paths.ts';
import { useListedNotebook } from '../useListedNotebook.ts';
import { useNewNotePage } from '../useNewNotePage.ts';
import styles from './NotePage.module.css';

export const SubPages = memo(function SubPages({ id }: { id: string }) {
  const children = listChildNotes(useListedNotebook().data ?? noPages, id);
  const newPage = useNewNotePage();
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
      </fieldset>
    </Disclosure>
  );
});
