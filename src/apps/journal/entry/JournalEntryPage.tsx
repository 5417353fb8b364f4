/*
 * Shows a single journal entry with its text, voice notes and the reflection it came from, and
 * lets the user edit or delete it. The route component passes the id on, the page component reads
 * the entry and handles loading, failure and the way back, and the inner component is mounted once
 * there is an entry to work with. The way back depends on the state that the link carried, which
 * is checked before use because it can hold anything.
 */
import { ArrowLeft, CalendarDays } from 'lucide-react';
import { useState } from 'react';
import { Link, useLocation, useNavigate, useParams } from 'react-router';
import { ApiError } from '#/api/ApiError.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { useToldOnce } from '#/ui/frame/toldOnce.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { takeFocus } from '#/ui/kit/whenDrawn.ts';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { BackLink } from '#/ui/page/BackLink.tsx';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useDeleteEntry, useJournalEntry } from '../client.ts';
import { journalDayLabel, localTimeLabel } from '../days.ts';
import { useJournalId } from '../JournalLayout.tsx';
import styles from '../journal.module.css';
import { dayPath, journalCrumb, journalPath } from '../paths.ts';
import { entryKindLabel, entryText, type JournalEntry } from '../records.ts';
import { useEntryReflection } from '../reflection/client.ts';
import { ReflectionConversation } from '../reflection/ReflectionConversation.tsx';
import { UnsentReply } from '../reflection/UnsentReply.tsx';
import { SavedNotice } from '../SavedNotice.tsx';
import { TodayLink } from '../TodayLink.tsx';
import { VoiceNotes } from '../VoiceNotes.tsx';
import { EntryEditor, useEntryEdit } from './EntryEditor.tsx';

/**
 * The id is also the key, so going from one entry to another starts afresh and doesn't carry over
 * an open editor or delete dialog.
 */
export function JournalEntryPage() {
  const { entryId = '' } = useParams();
  return <EntryPage key={entryId} id={entryId} />;
}

function EntryPage({ id }: { id: string }) {
  const navigate = useNavigate();
  const { fromHistory, fromDay } = arrivalOf(useLocation().state);
  const [saved, forgetSaved] = useToldOnce('saved');
  const read = useJournalEntry(id);
  const entry = read.data;
  // Tells a deleted or unknown entry from a failed read, as trying again helps only with the
  // latter.
  const isGone = read.error instanceof ApiError && read.error.status === 404;
  const crumbs = entry ? [journalCrumb, { label: entryHeading(entry) }] : [];
  // These parts don't exclude each other: an entry that was read before stays visible below the
  // message if a later read fails. Coming from the history, the button goes one step back instead
  // of opening a link, so that the user returns to the same place in it.
  return (
    <PageFrame narrow breadcrumbs={crumbs}>
      {fromHistory ? (
        <Button
          ref={takeFocus}
          variant="ghost"
          size="sm"
          className={styles.start}
          onClick={() => navigate(-1)}
        >
          <ArrowLeft size={16} aria-hidden="true" /> Back to history
        </Button>
      ) : (
        entry && (
          <BackLink to={fromDay ?? journalPath} className={styles.back}>
            {fromDay ? 'Back to day' : 'Today'}
          </BackLink>
        )
      )}
      {read.isPending && <LoadingLine>Loading entry…</LoadingLine>}
      {read.isError && (
        <ReadFailure isFirst={!entry}>
          {isGone ? 'This entry no longer exists' : 'Could not load this entry.'}{' '}
          {fromHistory ? (
            <Button variant="link" size="sm" onClick={() => navigate(-1)}>
              Back to history
            </Button>
          ) : (
            <TodayLink />
          )}
        </ReadFailure>
      )}
      {entry && saved !== undefined && <SavedNotice onClose={forgetSaved} />}
      {entry && <Entry entry={entry} onReload={read.refetch} />}
    </PageFrame>
  );
}

/**
 * Mounted only with an entry at hand, so the form and the delete call can start from its text and
 * items without handling a missing one.
 */
function Entry({ entry, onReload }: { entry: JournalEntry; onReload: () => void }) {
  const journal = useJournalId();
  // Read separately from the entry. If it fails, the entry is still shown, with a message in place
  // of the conversation.
  const reflection = useEntryReflection(entry.id);
  const form = useEntryEdit(entry);
  // Opens the editor at once if the form reports hasMore. The form is created here and not in the
  // editor because it is needed for this decision.
  const [isEditing, setIsEditing] = useState(form.hasMore);
  const [asksToDelete, setAsksToDelete] = useState(false);
  // Takes the items as they are drawn here, so the request states what the user saw when deleting.
  const deleting = useDeleteEntry(entry.id, entry.items);
  const navigate = useNavigate();
  // Replaces the history step, so that the browser's back button doesn't lead to the deleted
  // entry.
  const leave = () => navigate(journalPath, { replace: true });
  const text = entryText(entry);
  // The name from the reflection is preferred; the one stored with the entry fills in while that
  // is loading or if there is none.
  const kind = entryKindLabel(entry, reflection.data?.preset.name ?? entry.preset_name);
  // The transcripts of the voice notes are asked for just when the entry has no text of its own. A
  // text of mere spaces counts as none, both here and for the Markdown view.
  return (
    <>
      {reflection.data && <UnsentReply reflection={reflection.data} />}
      <PageHeader
        title={entryHeading(entry)}
        eyebrow={`Journal · ${kind}`}
        actions={
          <>
            <Button asChild variant="ghost" size="sm">
              <Link to={dayPath(toIsoDate(entry.occurred_at))}>
                <CalendarDays size={16} strokeWidth={1.75} aria-hidden="true" /> Browse this day
              </Link>
            </Button>
            <Button variant="ghost" size="sm" onClick={() => setIsEditing(true)}>
              Edit
            </Button>
            <MoreMenu label="Entry actions">
              <MenuItem danger onSelect={() => setAsksToDelete(true)}>
                Delete
              </MenuItem>
            </MoreMenu>
          </>
        }
      />
      {isEditing ? (
        <EntryEditor
          journal={journal}
          entry={entry}
          form={form}
          onReload={onReload}
          onClose={() => setIsEditing(false)}
        />
      ) : (
        text.trim() && <MarkdownView source={text} />
      )}
      <VoiceNotes journal={journal} entry={entry} withTranscripts={!text.trim()} />
      {reflection.data && (
        <Disclosure summary="See how this began">
          <ReflectionConversation journal={journal} turns={reflection.data.turns} />
        </Disclosure>
      )}
      {reflection.isError && <ReadFailure>Could not load the reflection transcript.</ReadFailure>}
      {asksToDelete && (
        <ConfirmDialog
          title="Delete entry?"
          confirmLabel="Delete entry"
          saving={deleting}
          failureText="Could not delete entry."
          onConfirm={() => deleting.mutate(undefined, leave)}
          onClose={() => setAsksToDelete(false)}
        >
          This entry and its recordings will be deleted.
        </ConfirmDialog>
      )}
    </>
  );
}

/**
 * The day is taken in local time, like the time beside it, so the two fit together near midnight.
 */
const entryHeading = ({ occurred_at }: JournalEntry) =>
  `${journalDayLabel(toIsoDate(occurred_at))} · ${localTimeLabel(occurred_at)}`;

/** Where the user came from, according to the link's state. */
function arrivalOf(state: unknown) {
  // The state is null if the page was opened without a link that sets it. Object(null) gives an
  // empty object, so destructuring doesn't throw.
  const { fromHistory, fromDay }: Record<string, unknown> = Object(state);
  // The value becomes a link target, so it must be the path of a day: "/journal/days/2024-02-03"
  // passes, while a longer path or another address doesn't. Just the form is checked, so a day
  // such as 2024-99-99 gets through.
  const isDayPage =
    typeof fromDay === 'string' && /^\/journal\/days\/\d{4}-\d\d-\d\d$/.test(fromDay);
  // Anything but a real true counts as not coming from the history, and a path that doesn't fit is
  // dropped, so that the link leads to the journal's start instead.
  return {
    fromHistory: fromHistory === true,
    fromDay: isDayPage ? fromDay : undefined,
  };
}
