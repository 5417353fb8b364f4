/*
 * Shows an issue's parent and lets the user choose another one, or none, from a searchable
 * popover. The outer component owns whether the popover is open, and the list inside it saves the
 * choice as a patch of parent_id. Both read the issues from the layout's context, so they must
 * render inside IssuesLayout. The save is handed the callback that closes the popover.
 */
import { CornerLeftUp, Pencil } from 'lucide-react';
import { useDeferredValue, useMemo, useState } from 'react';
import { Popover } from '#/ui/dialogs/Popover.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useUpdateIssue } from '../changes.ts';
import { IssueLink } from '../IssueLink.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { Identifier, TypeIcon } from '../marks.tsx';
import { type Issue, issueLabel, matchesSearch } from '../records.ts';
import { issueWithId, possibleParents } from '../tree.ts';
import page from './issue.module.css';
import styles from './properties.module.css';

export function ParentPicker({ issue }: { issue: Issue }) {
  const { issues } = useIssuesLayout();
  const [open, setOpen] = useState(false);
  // Looked up in the context's full list, not just in the chosen project, so a parent from another
  // project can be shown too. If the lookup finds nothing, the text is "None".
  const parent = issueWithId(issue.parent_id, issues);
  return (
    <div>
      <div className={styles.parentHead}>
        <span className={styles.label}>Parent</span>
        <Popover
          open={open}
          onOpenChange={setOpen}
          title="Parent"
          align="end"
          offset={4}
          className={styles.picker}
          trigger={
            <Button variant="ghost" size="sm">
              <Pencil size={14} aria-hidden="true" />
              Change
            </Button>
          }
        >
          <Candidates issue={issue} onChosen={() => setOpen(false)} />
        </Popover>
      </div>
      <div className={classes(look.line, styles.text)}>
        {parent ? (
          <>
            <CornerLeftUp size={14} aria-hidden="true" />
            <TypeIcon of={parent} />
            <IssueLink issue={parent}>{issueLabel(parent)}</IssueLink>
          </>
        ) : (
          'None'
        )}
      </div>
    </div>
  );
}

function Candidates({ issue, onChosen }: { issue: Issue; onChosen: () => void }) {
  const { issues } = useIssuesLayout();
  const [typed, setTyped] = useState('');
  // The box shows each keystroke at once, while the filtering may lag behind it. Typing stays
  // smooth even with a long list.
  const search = useDeferredValue(typed);
  // Kept apart from the filtering below, so that a new search text filters the same candidates
  // again without working them out anew.
  const possible = useMemo(() => possibleParents(issue, issues), [issue, issues]);
  const found = useMemo(
    () => possible.filter((other) => matchesSearch(other, search)),
    [possible, search],
  );
  // Counts the matches, not all candidates. Only the first `shown` of them become buttons, and
  // `end` is drawn after the last.
  const { shown, end } = useGrowingList(found.length, { of: search });
  const update = useUpdateIssue();
  // Gives the props of one button. A null id takes the issue out from under its parent; a number
  // puts it under that issue.
  const choice = (parent_id: number | null) => ({
    className: page.choice,
    // onChosen goes to the save and isn't called in the click itself, so the popover has no reason
    // to close before the save says so. SaveFailure can then still show inside it.
    onClick: () => update.mutate({ issue, patch: { parent_id } }, onChosen),
  });
  return (
    <>
      <SearchBox
        label="Search parent issues"
        placeholder="Search issues…"
        value={typed}
        onChange={setTyped}
      />
      {/* On a phone, the sheet covers the notice at the top of the page. */}
      <SaveFailure saving={update} className={look.narrowOnly}>
        Could not save this change.
      </SaveFailure>
      <div className={page.choices}>
        <button type="button" {...choice(null)}>
          No parent
        </button>
        {found.slice(0, shown).map((other) => (
          <button key={other.id} type="button" {...choice(other.id)}>
            <TypeIcon of={other} />
            <Identifier of={other} /> {other.name}
          </button>
        ))}
        {end}
        {found.length === 0 && (
          <p className={classes(look.muted, page.noChoice)}>No issues match.</p>
        )}
      </div>
    </>
  );
}
