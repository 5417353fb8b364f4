/*
 * Looks up the default journal and passes its id through the outlet context to the nested screens,
 * which read it with useJournalId. Until there is one, a loading line or a failure with a retry
 * takes their place.
 */
import { Outlet, useMatch, useOutletContext } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { useDefaultJournal } from './client.ts';
import styles from './journal.module.css';

/** Renders the Journal's screens only once a journal is available. */
export function JournalLayout() {
  const journal = useDefaultJournal();
  const fillsWindow = useMatch('/journal/reflections/*') !== null;
  // Comes before the error check, so that a failed refetch doesn't replace screens that already
  // have their journal.
  if (journal.data) return <Outlet context={journal.data.id} />;
  return (
    <div className={fillsWindow ? styles.margins : undefined}>
      <PageFrame narrow>
        {journal.isError ? (
          <Failure action={{ label: 'Try again', run: journal.refetch }}>
            Could not open your journal.
          </Failure>
        ) : (
          <LoadingLine>Opening your journal…</LoadingLine>
        )}
      </PageFrame>
    </div>
  );
}

/**
 * Works only in routes below JournalLayout. Elsewhere the context is undefined, in spite of the
 * type.
 */
export const useJournalId = (): string => useOutletContext<string>();
