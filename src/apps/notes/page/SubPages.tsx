import { Plus } from 'lucide-react';
import { memo } from 'react';
import { Link } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { NoteIcon } from '../NoteIcon.tsx';
import { listChildNotes } from '../notebook.ts';
import { notePath } from '../paths.ts';
import type { Notebook } from '../records.ts';
import { useNewNotePage } from '../useNewNotePage.ts';
import styles from './NotePage.module.css';

export const SubPages = memo(function SubPages({ entries, id }: { entries: Notebook; id: string }) {
  const children = listChildNotes(entries, id);
  const newPage = useNewNotePage();
  return (
    <Disclosure summary={children.length ? `Sub-pages (${children.length})` : 'Sub-pages'}>
      <fieldset className={classes(styles.chips, styles.subPages)} aria-label="Sub-pages">
        {children.map((page) => (
          <Link key={page.id} to={notePath(page.id)} className={styles.chip}>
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
