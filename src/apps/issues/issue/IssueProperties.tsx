/*
 * Shows an issue's properties beside its text and saves a change as soon as it is picked. The
 * menus here send a patch with just the field they change, so the other fields aren't written
 * along with it. The rows are built as two groups, `main` and `more`, and then placed: an
 * appointment folds both away, another issue only the second. Board placement and deletion have
 * mutations of their own, and a deletion ends by leaving for `back`.
 */
import { Archive, ChevronDown, ListTodo, SquareKanban, Trash2 } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { dayLabel } from '#/ui/dates/dates.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Menu } from '#/ui/kit/Menu.tsx';
import { MenuTick } from '#/ui/kit/MenuTick.tsx';
import { capitalised } from '#/ui/kit/texts.ts';
import { useStageIssues, useUpdateIssue } from '../changes.ts';
import { Folded } from '../Folded.tsx';
import { IssueLink, issuePath } from '../IssueLink.tsx';
import { IssueStatusMenu } from '../IssueStatusMenu.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { IssueTypeBadge, PriorityIcon, ProjectLabel, TypeIcon } from '../marks.tsx';
import { type Issue, issuePriorities, offeredProjects, statusTitled } from '../records.ts';
import { isIssueClosed } from '../statuses.ts';
import { issueDescendants, issueWithId } from '../tree.ts';
import { useDeleteIssue } from './client.ts';
import { IssueTextEditor } from './IssueTextEditor.tsx';
import { ParentPicker } from './ParentPicker.tsx';
import styles from './properties.module.css';

interface IssuePropertiesProps {
  issue: Issue;
  /** The path to open after the issue was deleted. */
  back: string;
  /**
   * Folds all properties away, adds an editor for the name, and lets a deletion take the issues
   * below along.
   */
  appointment?: boolean;
}

export function IssueProperties({ issue, back, appointment = false }: IssuePropertiesProps) {
  const { issues, issueTypes, projects } = useIssuesLayout();
  const navigate = useNavigate();
  const { search, state } = useLocation();
  const update = useUpdateIssue();
  // The row for it is left out if the issue has no origin or the origin isn't among the layout's
  // issues.
  const origin = issueWithId(issue.origin_id, issues);
  // Serves the project lock as well as the deletion, so both go by the same set of issues.
  const below = issueDescendants(issue.id, issues);
  const hasSubIssues = below.length > 0;
  // The reason why the project can't be changed, or false. A `parent_id` of 7 gives "Inherited
  // from its parent.", whatever lies below. A `parent_id` of null gives the other text while there
  // are sub-issues, and false without them, which leaves the menu enabled.
  const lock =
    issue.parent_id === null
      ? hasSubIssues && 'Locked while this issue has sub-issues.'
      : 'Inherited from its parent.';
  // The identifier may change with the project, and the open address would then name the old one.
  // `replace` keeps that old address out of the history, and passing on the query and state
  // preserves the way back.
  const followIdentifier = (saved: Issue) =>
    navigate(issuePath(saved) + search, { replace: true, state });

  // The project change goes through `mutateForAnswer`, because the new path can be built only from
  // the saved issue that comes back. The priority needs nothing from the answer.
  const main = (
    <>
      <Property label="Status">
        <IssueStatusMenu issue={issue} text className={styles.menu} />
      </Property>
      <Property label="Priority">
        <PropertyMenu
          label="Priority"
          value={issue.priority}
          options={issuePriorities.map((value) => ({
            value,
            label: (
              <>
                <PriorityIcon priority={value} />
                {capitalised(value)}
              </>
            ),
          }))}
          onChange={(priority) => update.mutate({ issue, patch: { priority } })}
        />
      </Property>
      <Property label="Project">
        <PropertyMenu
          label="Project"
          value={issue.project_id}
          options={offeredProjects(projects, issue.project_id).map(({ id }) => ({
            value: id,
            label: <ProjectLabel id={id} wrap />,
          }))}
          disabled={Boolean(lock)}
          onChange={(project_id) =>
            update.mutateForAnswer({ issue, patch: { project_id } }, followIdentifier)
          }
        />
        {lock && <p className={look.small}>{lock}</p>}
      </Property>
      <Property label="Board">
        <Placement issue={issue} />
      </Property>
    </>
  );
  // Null is an option of its own in the type menu, so a type can also be taken away again.
  const more = (
    <>
      <Property label="Type">
        <PropertyMenu
          label="Issue type"
          value={issue.issue_type_id}
          options={[
            { value: null, label: 'No type' },
            ...issueTypes.map((type) => ({
              value: type.id,
              label: (
                <>
                  <IssueTypeBadge type={type} iconOnly />
                  {type.name}
                </>
              ),
            })),
          ]}
          onChange={(issue_type_id) => update.mutate({ issue, patch: { issue_type_id } })}
        />
      </Property>
      <ParentPicker issue={issue} />
      {origin && (
        <Property label="From this visit">
          <IssueLink issue={origin} className={styles.text} />
        </Property>
      )}
      <p className={look.small}>
        Created {dayLabel(issue.created_at)}
        <br />
        Updated {dayLabel(issue.updated_at)}
      </p>
      <DeleteIssueButton issue={issue} back={back} below={below} takesAll={appointment} />
    </>
  );

  // An appointment gets a name editor here, as its page lacks the header in which other issues
  // have theirs.
  return appointment ? (
    <aside aria-label="Properties">
      <Folded label="More">
        <div className={classes(look.card, styles.rows)}>
          <IssueTextEditor issue={issue} titleOnly editOnly editLabel="Edit appointment name" />
          {main}
          {more}
        </div>
      </Folded>
    </aside>
  ) : (
    <aside className={classes(look.card, styles.rows)} aria-label="Properties">
      <h2 className={classes(look.heading, look.wideOnly)}>Properties</h2>
      {main}
      <Folded label="More properties">
        <div className={styles.rows}>{more}</div>
      </Folded>
    </aside>
  );
}

/**
 * The label is a plain span that isn't tied to the control beside it, so the menus carry an
 * `aria-label` of their own.
 */
function Property({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className={styles.property}>
      <span className={styles.label}>{label}</span>
      <div className={styles.value}>{children}</div>
    </div>
  );
}

interface PropertyMenuProps<Value> {
  label: string;
  value: Value;
  /**
   * Options are matched to the value with `===`, so a value should be a string, a number or null
   * rather than a freshly made object. Their text forms must differ too, since `String(value)` is
   * the key; null becomes "null".
   */
  options: { value: Value; label: ReactNode }[];
  disabled?: boolean;
  onChange: (value: Value) => void;
}

/**
 * The button shows the label of the current option. A value that is missing from the options
 * leaves it without visible text, though `label` still names it. Picking passes on the option's
 * value, not the state of the tick, so the option already ticked calls `onChange` as well.
 */
function PropertyMenu<Value>({
  label,
  value,
  options,
  disabled,
  onChange,
}: PropertyMenuProps<Value>) {
  return (
    <Menu
      align="start"
      trigger={
        <Button
          variant="ghost"
          size="sm"
          className={classes(look.bare, look.named, styles.menu)}
          aria-label={label}
          disabled={disabled}
        >
          {options.find((option) => option.value === value)?.label}
          <ChevronDown size={14} aria-hidden="true" />
        </Button>
      }
    >
      {options.map((option) => (
        <MenuTick
          key={String(option.value)}
          closes
          checked={option.value === value}
          onChange={() => onChange(option.value)}
        >
          {option.label}
        </MenuTick>
      ))}
    </Menu>
  );
}

/**
 * Each place has the text that names it and the action that leads out of it. `Placement` compares
 * these very objects, so a copy of one wouldn't be recognised.
 */
const placements = {
  board: { Icon: SquareKanban, text: 'On the board', action: 'Move back to the backlog' },
  finished: {
    Icon: SquareKanban,
    text: 'Finished card on the board',
    action: 'Clear from the board',
  },
  backlog: { Icon: ListTodo, text: 'In the backlog', action: 'Stage' },
  history: { Icon: Archive, text: 'In History', action: 'Reopen' },
};

function Placement({ issue }: { issue: Issue }) {
  const { statuses } = useIssuesLayout();
  const staging = useStageIssues();
  const update = useUpdateIssue();
  // The status picks the pair and `staged` picks from it. A closed issue is a finished card while
  // staged and in History otherwise; an open one is on the board while staged and in the backlog
  // otherwise.
  const [ifStaged, otherwise] = isIssueClosed(issue, statuses)
    ? [placements.finished, placements.history]
    : [placements.board, placements.backlog];
  const placement = issue.staged ? ifStaged : otherwise;
  // Outside History the action flips `staged`: true becomes false on the board, false becomes true
  // in the backlog. An issue in History is closed, and staging it would only make it a finished
  // card, so it gets an open status instead.
  const act = () => {
    // Undefined if no status has this title, and "Reopen" then sends nothing.
    const toDo = statusTitled('To do', statuses);
    // Clearing a finished card and moving an open one to the backlog both send `staged: false`;
    // this flag tells them apart.
    const finished = placement === placements.finished;
    if (placement !== placements.history)
      staging.mutate({ issue_ids: [issue.id], staged: !issue.staged, finished });
    else if (toDo) update.mutate({ issue, patch: { status_id: toDo.id } });
  };
  // With the action as its key, the button is replaced when the place changes. Keyboard focus
  // therefore doesn't stay on a button that now does something else.
  return (
    <>
      <span className={classes(look.line, styles.text)}>
        <placement.Icon size={16} strokeWidth={1.75} aria-hidden="true" />
        {placement.text}
      </span>
      <Button key={placement.action} variant="ghost" size="sm" onClick={act}>
        {placement.action}
      </Button>
    </>
  );
}

interface DeleteIssueButtonProps extends IssuePropertiesProps {
  /**
   * What lies below the issue in the tree. It decides whether the dialog can be submitted, and is
   * listed there when it will be deleted too.
   */
  below: Issue[];
  /** An appointment is deleted with its things to do. Other issues must have no sub-issues left. */
  takesAll: boolean;
}

/**
 * Asks before it deletes. With two issues below, an appointment lists both and can be deleted,
 * while for another issue the dialog opens but can't be submitted until they are gone. With none
 * below, either can be deleted.
 */
function DeleteIssueButton({ issue, back, below, takesAll }: DeleteIssueButtonProps) {
  const [open, setOpen] = useState(false);
  const navigate = useNavigate();
  const deleting = useDeleteIssue(issue, below);
  // With nothing below an appointment there is no list to show, so the dialog asks about the issue
  // alone.
  const takesOthers = takesAll && below.length > 0;
  // Leaving by `replace` puts `back` in place of the deleted issue's address, so the browser's
  // Back button doesn't return to it.
  return (
    <FormDialog
      open={open}
      danger
      title="Delete issue"
      description={
        takesOthers
          ? `Delete “${issue.name}” and what belongs to it?`
          : `Delete “${issue.name}”? Delete its sub-issues first.`
      }
      submitLabel="Delete issue"
      canSubmit={takesAll || below.length === 0}
      saving={deleting}
      failed="Could not delete this issue."
      onSubmit={() => deleting.mutate(undefined, () => navigate(back, { replace: true }))}
      onClose={() => setOpen(false)}
      trigger={
        <Button variant="ghost" size="sm" className={look.start} onClick={() => setOpen(true)}>
          <Trash2 size={14} aria-hidden="true" />
          Delete issue
        </Button>
      }
    >
      {takesOthers && (
        <ul className={look.list}>
          {below.map((other) => (
            <li key={other.id} className={look.row}>
              <TypeIcon of={other} />
              {other.name}
            </li>
          ))}
        </ul>
      )}
    </FormDialog>
  );
}
