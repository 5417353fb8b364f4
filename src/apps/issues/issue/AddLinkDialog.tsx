/*
 * Lets the user search for an issue or a note and link it to the given issue. Both kinds share one
 * form and one shape of result, but issues are filtered here from the layout's list while notes
 * are asked for through a query. A press on a result only stores it in the draft; submitting sends
 * it with the mutation of its kind.
 */
import { useDeferredValue, useMemo } from 'react';
import { useNoteSearch } from '#/apps/notes/shared/client.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { useDebouncedValue } from '#/ui/fields/useDebouncedValue.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { Select, type SelectOption } from '#/ui/kit/Select.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { type Issue, type IssueRelation, issueLabel, matchesSearch } from '../records.ts';
import { useLinkIssue, useLinkNote } from './client.ts';
import styles from './issue.module.css';

interface AddLinkDialogProps {
  issue: Issue;
  kind: 'issue' | 'note';
  onClose: () => void;
}

interface Result {
  /**
   * Text for both kinds. Issue ids are numbers, turned into text for the results and back into
   * numbers when the link is sent.
   */
  id: string;
  title: string;
}

interface Link extends Pick<IssueRelation, 'relation'> {
  /** What is searched for. */
  typed: string;
  /**
   * Kept apart from the results, so it stays chosen while the user types on. Its title is kept
   * too, as linking a note needs it even when the results have changed.
   */
  chosen: Result | null;
}

const relations: SelectOption<IssueRelation['relation']>[] = [
  { value: 'related', label: 'Related to' },
  { value: 'depends_on', label: 'Depends on' },
];

export function AddLinkDialog({ issue, kind, onClose }: AddLinkDialogProps) {
  const { allIssues } = useIssuesLayout();
  const ofNotes = kind === 'note';
  // The key names the issue and the kind, so a draft for a note isn't taken up by the dialog for
  // an issue.
  const form = useForm<Link>(
    { typed: '', chosen: null, relation: 'related' },
    { keptAs: `link of issue ${issue.id} to one ${kind}` },
  );
  const { typed, chosen, relation } = form.draft;

  // Deferred so that typing stays quick while the issues are filtered with the older text.
  const search = useDeferredValue(typed);
  // Hooks can't be called conditionally, so the search for an issue runs this one too, with a text
  // that stays empty. For notes it waits for a pause of 150 ms.
  const asked = useDebouncedValue(ofNotes ? typed : '', 150);
  const hits = useNoteSearch(asked);
  // Text that hasn't been asked for yet counts as searching. With `plan` typed and `pla` asked,
  // this keeps "No matches." from showing too early. Blank text never counts.
  const isSearching = ofNotes && typed.trim() !== '' && (asked !== typed || hits.isPending);
  // Leaves out the issue itself, so it can't be linked to itself.
  const results = useMemo(
    (): Result[] =>
      ofNotes
        ? (hits.data ?? []).map(({ entry_id, name }) => ({ id: entry_id, title: name }))
        : allIssues
            .filter((other) => other.id !== issue.id && matchesSearch(other, search))
            .map((other) => ({ id: String(other.id), title: issueLabel(other) })),
    [ofNotes, hits.data, allIssues, issue.id, search],
  );
  const { shown, end } = useGrowingList(results.length, { of: search });

  // Both mutations are set up on each render, again because of the rule for hooks; `ofNotes`
  // decides which one is run and watched by the dialog.
  const linkingIssue = useLinkIssue(issue, form);
  const linkingNote = useLinkNote(issue, form);
  const link = () => {
    if (!chosen) return;
    // `onClose` is passed on to `mutate` rather than called here, so sending doesn't itself close
    // the dialog. The relation goes only with issues.
    if (ofNotes) linkingNote.mutate({ note_id: chosen.id, title: chosen.title }, onClose);
    else linkingIssue.mutate({ target_id: Number(chosen.id), relation }, onClose);
  };

  return (
    <FormDialog
      open
      title={ofNotes ? 'Link a note' : 'Link a related issue'}
      submitLabel="Add link"
      canSubmit={chosen !== null}
      saving={ofNotes ? linkingNote : linkingIssue}
      failed="Could not add this link."
      onSubmit={link}
      onClose={onClose}
    >
      <SearchBox
        autoFocus
        label={ofNotes ? 'Search Notes' : 'Search issues'}
        value={typed}
        onChange={(text) => form.change({ typed: text })}
      />
      <div className={styles.choices}>
        {hits.isError && (
          <ReadFailure isFirst={!results.length}>Could not search Notes.</ReadFailure>
        )}
        <fieldset aria-label="Search results">
          {results.slice(0, shown).map((result) => (
            <button
              key={result.id}
              type="button"
              className={styles.choice}
              aria-pressed={result.id === chosen?.id}
              onClick={() => form.change({ chosen: result })}
            >
              {result.title}
            </button>
          ))}
        </fieldset>
        {end}
        {isSearching && <LoadingLine>Searching notes…</LoadingLine>}
        {results.length === 0 && !isSearching && !hits.isError && (
          <p className={look.muted}>
            {typed.trim() ? 'No matches.' : 'Search for a note to link.'}
          </p>
        )}
      </div>
      {!ofNotes && (
        <Select
          label="Relationship"
          options={relations}
          value={relation}
          onChange={(relation) => form.change({ relation })}
        />
      )}
    </FormDialog>
  );
}
