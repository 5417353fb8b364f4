/*
 * Lists the issues and notes an issue is linked to, and offers to link more or to start a new
 * note. Two reads feed the list, which waits until both have data. Linking something that exists
 * goes through the dialog, whereas a new note is created with its link and then opened. While that
 * runs, a provisional row stands in the list for it. Each row removes its own link and shows its
 * own failure.
 */
import { FileText, Link2Off, Plus } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { errorText } from '#/api/ApiError.ts';
import { useFailureText } from '#/api/failureView.ts';
import { notePath } from '#/apps/notes/shared/client.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { relationText } from '../activity/activityTexts.ts';
import { CollapsibleSection, Folded } from '../Folded.tsx';
import { IssueLink } from '../IssueLink.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { Identifier, IssueStatusIcon, Tag, TypeIcon } from '../marks.tsx';
import type { Issue } from '../records.ts';
import { issueStatusTitle } from '../statuses.ts';
import { AddLinkDialog } from './AddLinkDialog.tsx';
import { useIssueLinks, useNewNoteOf, useNoteLinks, useRemoveFromIssue } from './client.ts';

/** Links to other issues and to pages of Notes. With `notesOnly`, the pages come first. */
export function IssueLinksSection({
  issue,
  notesOnly = false,
}: {
  issue: Issue;
  /**
   * Puts the issue links into a fold of their own and keeps the section from counting as empty,
   * even without links.
   */
  notesOnly?: boolean;
}) {
  const { statuses, issues } = useIssuesLayout();
  const links = useIssueLinks(issue, issues);
  // The kind of link the dialog is open for, or undefined while it is closed.
  const [adding, setAdding] = useState<'issue' | 'note'>();
  const navigate = useNavigate();
  // `made` is the id of the new note once it exists. It tells a note that couldn't be created from
  // one that was created but not linked.
  const { creating, url, made } = useNewNoteOf(issue);
  // The note takes the issue's name as its title and gets `url` as the place it is linked at. The
  // page changes only in the callback, because the path needs the new note's id.
  const createNote = () =>
    creating.mutateAndOpen({ parentId: null, title: issue.name, linkedAt: url }, ({ id }) =>
      navigate(notePath(id)),
    );
  const notes = useNoteLinks(issue);
  // The provisional row goes as soon as the read brings the link to `made`. Without this check the
  // note would be listed twice while the mutation is still pending.
  const isComing = creating.isPending && !notes.data?.some(({ note_id }) => note_id === made);
  // Carries the title given to the new note, so the row can keep its text when the real link takes
  // its place.
  const coming = { id: -1, note_id: '', title: issue.name };
  // Stays undefined while the notes load, so a note on its way doesn't make the list look loaded.
  const noteLinks = notes.data && isComing ? [...notes.data, coming] : notes.data;
  // After `made` is set only the link is lacking. The text then says so, and the retry below is
  // offered; a note that was never created gets the message alone.
  const newNoteFailure = useFailureText(
    creating,
    made ? 'Could not link the new note.' : 'Could not create a note.',
  );
  const failure = links.error ?? notes.error;
  // Needs an answer from both reads: while one is loading its length is undefined, which isn't 0.
  // A note on its way counts as a link.
  const isEmpty = links.data?.length === 0 && noteLinks?.length === 0;
  const label = notesOnly ? 'Notes' : 'Links';

  // Built once, since `notesOnly` decides whether the rows go into the fold or at the head of the
  // common list. The far issue has its name in `title`, so `IssueLink` gets it copied to `name`.
  const issueRows = links.data?.map(({ other, ...link }) => (
    <LinkRow key={link.id} issueId={issue.id} list="links" id={link.id} name={other.identifier}>
      <TypeIcon of={other} />
      <Identifier of={other} />
      <IssueLink issue={{ ...other, name: other.title }} className={look.fills} />
      <span className={look.small}>{relationText(link)}</span>
      <IssueStatusIcon title={issueStatusTitle(other, statuses)} />
    </LinkRow>
  ));

  // A failed new note keeps the section from counting as empty, so that its message and retry stay
  // in view.
  return (
    <CollapsibleSection label={label} empty={!notesOnly && isEmpty && !newNoteFailure}>
      <section className={look.stack} aria-label={label}>
        <div className={look.head}>
          <h2 className={look.heading}>{label}</h2>
          <Menu
            trigger={
              <Button variant="ghost" size="sm">
                <Plus size={14} aria-hidden="true" />
                Add link
              </Button>
            }
          >
            <MenuItem onSelect={() => setAdding('issue')}>Link a related issue</MenuItem>
            <MenuItem onSelect={() => setAdding('note')}>Link a note</MenuItem>
            <MenuItem busy={creating} onSelect={createNote}>
              New note
            </MenuItem>
          </Menu>
        </div>
        {newNoteFailure && (
          <Failure
            action={made !== undefined && { label: 'Retry linking note', run: creating.again }}
          >
            {newNoteFailure}
          </Failure>
        )}
        <Loaded
          read={{
            data: links.data && noteLinks,
            isError: Boolean(failure),
            // Either read may have failed, so both are made again.
            refetch: () => [links, notes].map((read) => read.refetch()),
          }}
          loading="Loading links…"
          failed={errorText(failure, 'Could not load links.')}
        >
          {(noteLinks) => (
            <>
              {notesOnly && Boolean(issueRows?.length) && (
                <Folded label="Issue links">
                  <ul className={look.list}>{issueRows}</ul>
                </Folded>
              )}
              {isEmpty ? (
                <p className={look.muted}>No links yet.</p>
              ) : (
                <ul className={look.list}>
                  {!notesOnly && issueRows}
                  {noteLinks.map(({ id, note_id, title }) => (
                    <LinkRow key={id} issueId={issue.id} list="note-links" id={id} name={title}>
                      <FileText size={16} strokeWidth={1.75} aria-hidden="true" />
                      <Link to={notePath(note_id)} className={classes(look.link, look.fills)}>
                        {title}
                      </Link>
                      <Tag>Note</Tag>
                    </LinkRow>
                  ))}
                </ul>
              )}
            </>
          )}
        </Loaded>
        {adding && (
          <AddLinkDialog issue={issue} kind={adding} onClose={() => setAdding(undefined)} />
        )}
      </section>
    </CollapsibleSection>
  );
}

interface LinkRowProps {
  issueId: number;
  /**
   * Tells which kind of link `id` belongs to. The id alone isn't enough, as issue links and note
   * links are removed from different lists.
   */
  list: 'links' | 'note-links';
  id: number;
  name: string;
  children: ReactNode;
}

/**
 * The removal belongs to the row, so a failure appears under the link it concerns. A row with an
 * unsaved id is inert, because there is no saved link to remove by that id yet.
 */
function LinkRow({ issueId, list, id, name, children }: LinkRowProps) {
  const failed = 'Could not remove this link.';
  const unlinking = useRemoveFromIssue(issueId, list, id, failed);
  return (
    <li inert={isUnsaved(id)}>
      <div className={look.row}>
        {children}
        <IconButton label={`Unlink ${name}`} onClick={() => unlinking.mutate()}>
          <Link2Off size={16} strokeWidth={1.75} aria-hidden="true" />
        </IconButton>
      </div>
      <SaveFailure saving={unlinking}>{failed}</SaveFailure>
    </li>
  );
}
