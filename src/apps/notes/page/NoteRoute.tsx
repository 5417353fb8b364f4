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

/** Opens the page with data fetched for this visit. */
function FreshNote({ id, userId }: { id: string; userId: string }) {
  const read = useNoteDraftQuery(id, savesEnded);
  const [initial, setInitial] = useState<NoteDraft>();
  if (!initial && read.isFetchedAfterMount && read.isSuccess) setInitial(read.data);

  if (!initial) {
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
      id={id}
      userId={userId}
      initial={initial}
      latest={read.data ?? initial}
      readAgain={() => read.refetch({ cancelRefetch: false })}
    />
  );
}
