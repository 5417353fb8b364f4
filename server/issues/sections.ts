/** Everything attached to an issue: links, comments and attachments. */

import {
  type Issue,
  type IssueAttachment,
  type IssueComment,
  type IssueNoteLink,
  type IssueRelation,
  largestAttachment,
} from '#/apps/issues/records.ts';
import { found, Refusal } from '../family.ts';
import { record } from './activity.ts';
import { issueOf } from './issues.ts';
import { attachmentFile, ofIssue, type StoredLink, type Tracker } from './stored.ts';

/** Finds one of an issue's own records by the id in a path. */
export function partOf<T extends { id: number }>(parts: T[], id: string, what: string): T {
  // The id from the path is text, so the numbers are turned into text and not the other way round:
  // '7' finds 7, while '07' finds nothing. The search covers only the given parts, so pass the
  // records of one issue to keep the ids of other issues from matching.
  return found(
    parts.find((part) => String(part.id) === id),
    what,
  );
}

/** A link is stored once and visible from both issues. */
export const linksOf = (tracker: Tracker, { id }: Issue): StoredLink[] =>
  tracker.links.list().filter((link) => link.issue_id === id || link.target_id === id);

/**
 * Turns a stored link into what one of its two issues shows. For a link from issue 3 to issue 8,
 * issue 3 sees 8 as outgoing and issue 8 sees 3 as incoming. The issue must be one of the two
 * ends, since anything but the source is treated as the target.
 */
export function seenFrom(tracker: Tracker, issue: Issue, link: StoredLink): IssueRelation {
  const isOwn = link.issue_id === issue.id;
  const other = issueOf(tracker, isOwn ? link.target_id : link.issue_id);
  const { identifier, name: title, issue_type_id, status_id } = other;
  return {
    id: link.id,
    relation: link.relation,
    direction: isOwn ? 'outgoing' : 'incoming',
    other: { identifier, title, issue_type_id, status_id },
  };
}

export function addLink(
  tracker: Tracker,
  issue: Issue,
  target: Issue,
  relation: StoredLink['relation'],
) {
  // Such a link would have the same issue at both ends, and `recordAtBothEnds` would write two
  // entries for it.
  if (issue.id === target.id) throw new Refusal(409, 'An issue cannot be linked to itself.');
  // A link found in the lists of both issues is one that joins them. `includes` compares objects
  // and not ids, so this relies on `list()` handing out the same objects on both calls.
  const targetsOwn = linksOf(tracker, target);
  // The direction doesn't count: with a link from 3 to 8 stored, one from 8 to 3 with the same
  // relation is refused too, while another relation is accepted.
  if (
    linksOf(tracker, issue).some((link) => link.relation === relation && targetsOwn.includes(link))
  ) {
    throw new Refusal(409, 'These issues are already linked in this way.');
  }
  const id = tracker.links.nextId();
  const link = tracker.links.save(id, { id, issue_id: issue.id, target_id: target.id, relation });
  recordAtBothEnds(tracker, link, 'link_added');
}

/**
 * The link object outlives its record, so both ends can still be described after the removal. Both
 * issues must still exist at this point, because they are looked up for the entries.
 */
export function removeLink(tracker: Tracker, link: StoredLink): void {
  tracker.links.remove(link.id);
  recordAtBothEnds(tracker, link, 'link_removed');
}

/**
 * Each end gets its own entry, which names the opposite issue and the direction as seen from
 * there.
 */
function recordAtBothEnds(tracker: Tracker, link: StoredLink, kind: string): void {
  for (const id of [link.issue_id, link.target_id]) {
    const issue = issueOf(tracker, id);
    const { relation, direction, other } = seenFrom(tracker, issue, link);
    record(tracker, issue, kind, { identifier: other.identifier, relation, direction });
  }
}

/**
 * Linking the same note again changes nothing and leaves no entry, unlike `addLink`, which refuses
 * a repeated link.
 */
export function linkNote(tracker: Tracker, issue: Issue, note: Omit<IssueNoteLink, 'id'>): void {
  if (ofIssue(tracker.noteLinks, issue).some((link) => link.note_id === note.note_id)) return;
  const id = tracker.noteLinks.nextId();
  tracker.noteLinks.save(id, { id, issue_id: issue.id, ...note });
  record(tracker, issue, 'link_added', { relation: 'note', title: note.title });
}

export function unlinkNote(tracker: Tracker, issue: Issue, { id, title }: IssueNoteLink): void {
  tracker.noteLinks.remove(id);
  record(tracker, issue, 'link_removed', { relation: 'note', title });
}

export function addComment(tracker: Tracker, issue: Issue, comment: Omit<IssueComment, 'id'>) {
  const id = tracker.comments.nextId();
  // The comment that it replies to may have been deleted in the meantime.
  const answers = tracker.comments.get(comment.reply_to_id ?? '')?.issue_id === issue.id;
  // A reply to a comment of another issue also becomes a plain comment.
  const reply_to_id = answers ? comment.reply_to_id : null;
  tracker.comments.save(id, { id, issue_id: issue.id, body: comment.body, reply_to_id });
  // Spreading splits the text by code points, so the cut below can't halve an emoji that takes two
  // UTF-16 units. Line breaks and runs of spaces become single spaces first.
  const letters = [...comment.body.trim().replace(/\s+/g, ' ')];
  // A text of 80 characters stays whole; one of 81 keeps its first 80 and gains the ellipsis.
  const excerpt = letters.slice(0, 80).join('') + (letters.length > 80 ? '…' : '');
  record(tracker, issue, 'comment_added', { comment_id: id, excerpt });
}

export function attach(
  tracker: Tracker,
  issue: Issue,
  file: { name: string; type: string; bytes: Uint8Array },
): void {
  // Cuts a long name at the front, because the file extension is at its end.
  const name = file.name.slice(-255) || 'file';
  const byte_size = file.bytes.length;
  // A file of exactly the limit is accepted. The check comes before an id is taken or a byte is
  // stored.
  if (byte_size > largestAttachment) throw new Refusal(413, `${name} is larger than 16 MiB.`);
  const id = tracker.attachments.nextId();
  const media_type = file.type || 'application/octet-stream';
  // The bytes go first: if storing them throws, no record is left that points to a missing file.
  tracker.store.saveFile(attachmentFile(tracker, id), media_type, file.bytes);
  tracker.attachments.save(id, { id, issue_id: issue.id, name, media_type, byte_size });
  record(tracker, issue, 'attachment_added', { name, attachment_id: id });
}

export function detach(tracker: Tracker, issue: Issue, { id, name }: IssueAttachment): void {
  // The reverse of `attach`: the record goes first, so that a failure in the next step leaves an
  // unlisted file and not an attachment that can't be opened.
  tracker.attachments.remove(id);
  tracker.store.removeFile(attachmentFile(tracker, id));
  record(tracker, issue, 'attachment_removed', { name });
}
