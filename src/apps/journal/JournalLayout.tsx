import { Outlet, useOutletContext } from 'react-router';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useDefaultJournal } from './client.ts';

/** No screen of the Journal is drawn without a journal. */
export function JournalLayout() {
  return (
    <Loaded
      read={useDefaultJournal()}
      loading="Opening your journal…"
      failed="Could not open your journal."
      canRetry
    >
      {(journal) => <Outlet context={journal.id} />}
    </Loaded>
  );
}

export const useJournalId = (): string => useOutletContext<string>();
