/*
 * Decides what a note's address shows: a loading line, an error, a redirect or the page itself.
 * The page is mounted only once there is a draft to start from, either built here for a new note
 * or fetched during this visit.
 */
import { useState } from 'react';
import { Link, Navigate, useLocation, useParams } from 'react-router';
import { useCurrentUser } from '#/api/tokens.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { useNoteDraftQuery } from '../client.ts';
import { NoteScreen } from '../NoteScreen.tsx';
import { screenOf } from '../paths.ts';
import type { NewNote, NoteDraft } from '../records.ts';
import { unsavedVersion } from './DraftKeeper.ts';
import { NotePage } from './NotePage.tsx';

export function NoteRoute() {
  const { documentId = '' } = useParams();
  const location = useLocation();
  const user = useCurrentUser();
  // The key remounts everything below when the user or the screen changes, so no draft state is
  // carried over to another one.
  return user && <FreshNote key={`${user.id} ${screenOf(location)}`} id={documentId} />;
}

/** Opens the page with data fetched for this visit; a new one at once. */
function FreshNote({ id }: { id: string }) {
  const read = useNoteDraftQuery(id);
  const { state } = useLocation();
  // Kept from the first render, so a later change of the location's state doesn't turn a new note
  // into an ordinary one.
  const [newNote] = useState<NewNote | undefined>(state?.newNote);
  const [initial, setInitial] = useState(() => newNote && newDraft(newNote));
  // Cached data from an earlier visit is passed over, as editing would start from an old version.
  // Once set, initial stays as it is, and later reads reach the page as latest.
  if (!initial && read.isFetchedAfterMount && read.isSuccess) setInitial(read.data);

  // The page was loaded anew: what was typed is in the notebook's newest page.
  if (isUnsaved(id) && !newNote) return <Navigate to="/notes" replace />;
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
      newNote={newNote}
      initial={initial}
      latest={read.data ?? initial}
      readAgain={() => isUnsaved(id) || read.refetch({ cancelRefetch: false })}
    />
  );
}

/**
 * With version -1, DraftKeeper treats the draft as not created yet, and a server version of 0 or
 * more counts as newer.
 */
const newDraft = ({ title }: NewNote): NoteDraft => ({
  title: title || 'Untitled',
  body: '',
  version: unsavedVersion,
  saved_at: new Date().toISOString(),
  revision_number: 0,
});
