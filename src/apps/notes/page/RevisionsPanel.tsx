/*
 * Lists a page's revisions and puts an older one back once the user confirms. Clicking Restore
 * only records an id, which opens the dialog; confirming flushes the draft, sends the restore
 * request and then calls onRestored. The first row is taken for the current revision and gets no
 * button, so the list has to arrive newest first.
 */
import { useState } from 'react';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useNoteRevisions, useRestoreRevision } from '../client.ts';
import type { DraftKeeper } from './DraftKeeper.ts';
import styles from './PanelSection.module.css';
import { PanelSection } from './PanelSection.tsx';

interface RevisionsPanelProps {
  id: string;
  keeper: DraftKeeper;
  onRestored: () => void;
}

export function RevisionsPanel({ id, keeper, onRestored }: RevisionsPanelProps) {
  const revisions = useNoteRevisions(id);
  const restore = useRestoreRevision(id);
  // The revision that awaits confirmation; undefined keeps the dialog closed.
  const [askedId, setAskedId] = useState<string>();
  // Covers the flush as well as the request, which the mutation's own state would not. Meanwhile
  // the Restore buttons are busy and the dialog can't be closed.
  const [restoring, setRestoring] = useState(false);
  // Caps the rows that are rendered. Until the revisions are read, their number counts as 0.
  const { shown, end } = useGrowingList(revisions.data?.length ?? 0);

  // The version is read from the keeper only after the flush, because saving may change it, and a
  // version taken earlier could be outdated. A rejected flush skips the request.
  const confirm = async (revisionId: string) => {
    setRestoring(true);
    // An emptied title would stay so, whatever is restored.
    keeper.change(keeper.snapshot());
    // Each step reports its own failure. What can't be saved is not replaced.
    await keeper
      .flush(true)
      .then(() => restore.mutateAsync({ revision_id: revisionId, version: keeper.version }))
      .then(onRestored, () => {});
    // Reached after a failed flush or request too, so the dialog closes either way and the buttons
    // work again.
    setRestoring(false);
    setAskedId(undefined);
  };

  return (
    <PanelSection title="Revisions">
      <SaveFailure withoutReason saving={restore}>
        Could not restore this revision. Try again.
      </SaveFailure>
      <Loaded read={revisions} loading="Loading revisions…" failed="Could not load revisions.">
        {(list) =>
          list.length ? (
            <ul className={styles.list}>
              {list.slice(0, shown).map((revision, index) => (
                <li key={revision.id} className={styles.row}>
                  <span className={styles.number}>Rev {revision.revision_number}</span>
                  <time className={styles.when} dateTime={revision.created_at}>
                    {deviceDateText(revision.created_at, {
                      dateStyle: 'medium',
                      timeStyle: 'short',
                    })}
                  </time>
                  {index === 0 ? (
                    <Badge>Current</Badge>
                  ) : (
                    <Button
                      variant="ghost"
                      size="sm"
                      busy={restoring}
                      onClick={() => setAskedId(revision.id)}
                    >
                      Restore
                    </Button>
                  )}
                </li>
              ))}
            </ul>
          ) : (
            <p className={styles.none}>No revisions</p>
          )
        }
      </Loaded>
      {end}
      {askedId && (
        <ConfirmDialog
          title="Restore this revision?"
          confirmLabel="Restore"
          danger={false}
          pending={restoring}
          onConfirm={() => confirm(askedId)}
          // Text typed while a restore is running would be discarded with the old text.
          onClose={() => !restoring && setAskedId(undefined)}
        >
          A new revision will be created with the old content.
        </ConfirmDialog>
      )}
    </PanelSection>
  );
}
