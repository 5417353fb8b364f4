import { useState } from 'react';
import { Outlet, useMatch, useOutletContext } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { useDefaultJournal } from './client.ts';
import styles from './journal.module.css';

interface OpenJournal {
  id: string;
  /** The loading text shown here. The entries keep showing it while they load, so that it doesn't change. */
  waitingWords: string | undefined;
}

const opening = 'Opening your journal…';

/** Renders the Journal's screens only once a journal is available. */
export function JournalLayout() {
  const journal = useDefaultJournal();
  const [waitingWords, setWaitingWords] = useState<string>();
  const fillsWindow = useMatch('/journal/reflections/*') !== null;
  if (journal.data) {
    const open: OpenJournal = { id: journal.data.id, waitingWords };
    return <Outlet context={open} />;
  }
  return (
    <div className={fillsWindow ? styles.margins : undefined}>
      <PageFrame narrow>
        {journal.isError ? (
          <Failure action={{ label: 'Try again', run: journal.refetch }}>
            Could not open your journal.
          </Failure>
        ) : (
          // The text appears when its animation starts, so a short wait shows none.
          <LoadingLine
            onAnimationStart={({ target, currentTarget }) => {
              if (target === currentTarget) setWaitingWords(opening);
            }}
          >
            {opening}
          </LoadingLine>
        )}
      </PageFrame>
    </div>
  );
}

export const useJournalId = (): string => useOutletContext<OpenJournal>().id;

export const useWaitingWords = () => useOutletContext<OpenJournal>().waitingWords;
