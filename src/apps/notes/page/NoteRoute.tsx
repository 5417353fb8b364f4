import { useState } from 'react';
import { Link, useParams } from 'react-router';
import { useCurrentUser } from '#/api/tokens.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { useNoteDraftQuery } from '../client.ts';
import { NoteScreen } from '../NoteScreen.tsx';
import type { NoteDraft } from '../records.ts';
import { savesEnded } from './DraftKeeper.ts';
import { NotePage } from './NotePage.tsx';

export function NoteRoute() {
  const { documentId = '' } = useParams();
  const user = useCurrentUser();
  return user && <FreshNote key={`${user.id} ${documentId}`} id={documentId} userId={user.id} />;
}

/** Builds the page from data fetched for this visit, and rebuilds it after a reload. */
function FreshNote({ id, userId }: { id: string; userId: string }) {
  const read = useNoteDraftQuery(id, savesEnded);
  const [built, setBuilt] = useState<{ draft: NoteDraft; count: number }>();
  if (!built && read.isFetchedAfterMount && read.isSuccess && read.data) {
    setBuilt({ draft: read.data, count: 0 });
  }

  if (!built) {
    return (
      <NoteScreen>
        {read.isFetchedAfterMount ? (
          <Notice tone="error">
            Could not load this note. <Link to="/notes">Recent notes</Link>
          </Notice>
        ) : (
          <LoadingLine>Loading note…</LoadingLine>
        )}
      </NoteScreen>
    );
  }
  return (
    <NotePage
      key={built.count}
      id={id}
      userId={userId}
      initial={built.draft}
      titleAsRead={(read.data ?? built.draft).title}
      readAgain={async () => (await read.refetch({ throwOnError: true })).data ?? built.draft}
      onRebuild={(draft) => setBuilt({ draft, count: built.count + 1 })}
    />
  );
}
