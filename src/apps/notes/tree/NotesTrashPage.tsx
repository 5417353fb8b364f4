/*
 * Lists the deleted pages and restores one at the press of a button. Nothing here removes the row:
 * the notebook query leaves out an entry as soon as its restore request is on its way, so the list
 * shrinks by itself. A failed restore is reported above the list.
 */
import { Button } from '#/ui/kit/Button.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useRecoverNote } from '../client.ts';
import { NoteIcon } from '../NoteIcon.tsx';
import { NoteScreen } from '../NoteScreen.tsx';
import { useNotebook } from '../useNotebook.ts';
import styles from './NotesTrashPage.module.css';

export function NotesTrashPage() {
  const trash = useNotebook({ trash: true });
  const recover = useRecoverNote();
  // Stands outside the Loaded callback, as hooks can't be called in there, and so has to cope with
  // missing data by counting 0.
  const { shown, end } = useGrowingList(trash.data?.length ?? 0);
  // An entry with an empty path was at the top level. The text for an empty trash also appears as
  // soon as the last entry is being restored.
  return (
    <NoteScreen tools="Trash">
      <PageHeader title="Trash" />
      <SaveFailure saving={recover}>Could not restore this note.</SaveFailure>
      <Loaded read={trash} loading="Loading trash…" failed="Could not load trash." canRetry>
        {(entries) =>
          entries.length ? (
            <ul className={styles.list}>
              {entries.slice(0, shown).map((entry) => (
                <li key={entry.id}>
                  <NoteIcon page={entry} variant="tile" size="md" />
                  <span className={styles.text}>
                    <strong>{entry.name}</strong>
                    <small>{entry.path || 'Top level'}</small>
                  </span>
                  <Button variant="ghost" size="sm" onClick={() => recover.mutate(entry.id)}>
                    Restore
                  </Button>
                </li>
              ))}
            </ul>
          ) : (
            <Text color="subtle" size="sm">
              Trash is empty. Deleted pages can be restored here.
            </Text>
          )
        }
      </Loaded>
      {end}
    </NoteScreen>
  );
}
