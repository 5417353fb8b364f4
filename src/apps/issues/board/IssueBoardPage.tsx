/*
 * Builds the board from the staged issues: it filters them, counts them by column, groups them
 * into lanes and offers to clear the finished ones. The filters and the lane grouping are read
 * from `params`, while the column shown on a narrow screen is local state. `Lanes` holds what
 * cards in different lanes share, namely the focused card and the one last moved by its menu. A
 * drop on a column comes back there and ends as a status update.
 */
import { CheckCheck, SquareKanban } from 'lucide-react';
import { useMemo, useRef, useState } from 'react';
import { Link } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useStageIssues, useUpdateIssue } from '../changes.ts';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { IssueStatusIcon } from '../marks.tsx';
import { filterIssues } from '../planning/filters.ts';
import { IssueFilters } from '../planning/IssueFilters.tsx';
import { IssuesPageHeader } from '../planning/IssuesPageHeader.tsx';
import { ProjectFilter } from '../planning/ProjectFilter.tsx';
import { type Issue, type IssueType, statusTitled } from '../records.ts';
import { issueWithId } from '../tree.ts';
import { BoardLane, cardsAtOnce } from './BoardLane.tsx';
import styles from './board.module.css';
import {
  type BoardColumn,
  boardColumns,
  cardsIn,
  chosenLaneType,
  groupBoardLanes,
  type Lane,
  laneTypeChoices,
} from './lanes.ts';

/** The issues that the user chose to work on, by status. */
export function IssueBoardPage() {
  const layout = useIssuesLayout();
  const { issues, inProject, coming, statuses, issueTypes, params, change, notify } = layout;
  const onBoard = useMemo(
    () => [...inProject, ...coming].filter((issue) => issue.staged),
    [inProject, coming],
  );
  const staged = useMemo(() => filterIssues(onBoard, params), [onBoard, params]);
  // Derived from all staged issues rather than the filtered ones, so the grouping choices don't
  // come and go during a search.
  const choices = useMemo(
    () => laneTypeChoices(onBoard, issues, issueTypes),
    [onBoard, issues, issueTypes],
  );
  // Undefined means no grouping, which the buttons below show as "None".
  const laneType = chosenLaneType(params.get('lanes'), choices);
  const isNarrow = useNarrowScreen();
  // Used on narrow screens only, but kept while the screen is wide, so the same column returns
  // afterwards.
  const [shownColumn, setShownColumn] = useState<BoardColumn>('To do');
  const countIn = (column: BoardColumn) => cardsIn(column, staged, statuses).length;
  // Based on the filtered cards, so "Clear finished" leaves alone the finished issues that a
  // filter hides.
  const finished = cardsIn('Done', staged, statuses).map(({ id }) => id);

  const staging = useStageIssues();
  // `undo` closes over the ids as they were at the click. By the time it is used, a later render
  // may have an empty `finished`. The handlers sit on the promise, which calls them even if this
  // page is gone, and the empty second one keeps a failure from becoming an unhandled rejection.
  const clear = () => {
    const undo = () => staging.mutate({ issue_ids: finished, staged: true, restore_closed: true });
    // "Undo" is offered on whichever screen the user is by then. A failure is shown above the page.
    staging.mutateAsync({ issue_ids: finished, staged: false, finished: true }).then(
      () => notify(`${plural(finished.length, 'finished issue')} cleared`, undo),
      () => {},
    );
  };
  // Is `false` when nothing is finished, which React renders as nothing. The narrow and the wide
  // layout share this element, and only one of them is drawn at a time.
  const clearButton = finished.length > 0 && (
    <Button variant="ghost" size="sm" className={styles.clear} onClick={clear}>
      <CheckCheck size={14} aria-hidden="true" />
      Clear finished
    </Button>
  );

  // Finished cards are left out of the first number. With 7 cards, of which 2 are finished and 3
  // in progress, the subtitle reads "5 staged · 3 in progress · 2 finished".
  const counts = `${staged.length - finished.length} staged · ${countIn('In progress')} in progress`;
  return (
    <>
      <IssuesPageHeader
        title="Board"
        subtitle={finished.length ? `${counts} · ${finished.length} finished` : counts}
      />
      <div className={look.controls}>
        <ProjectFilter />
        <IssueFilters placeholder="Search the board" />
        <div className={look.controls}>
          <span className={look.muted}>Lanes</span>
          <ChoiceButtons
            label="Group lanes by"
            hideLabel
            named
            options={[
              { value: 'none', label: 'None' },
              ...choices.map(({ id, name }) => ({ value: String(id), label: name })),
            ]}
            value={String(laneType?.id ?? 'none')}
            onChange={(lanes) => change('lanes', lanes)}
          />
        </div>
      </div>
      {staged.length === 0 ? (
        <EmptyState
          icon={SquareKanban}
          title="Nothing is staged"
          action={
            <Button asChild variant="ghost" size="sm">
              <Link to={`/issues/backlog?${params}`}>Open the backlog</Link>
            </Button>
          }
        >
          The board shows the issues you chose to work on. Pick some from the backlog.
        </EmptyState>
      ) : (
        <div className={look.stack}>
          {isNarrow ? (
            <>
              <ChoiceButtons
                label="Board column"
                hideLabel
                className={styles.columnChoice}
                options={boardColumns.map((column) => ({
                  value: column,
                  label: <ColumnTitle column={column} />,
                  count: countIn(column),
                }))}
                value={shownColumn}
                onChange={setShownColumn}
              />
              {shownColumn === 'Done' && clearButton}
            </>
          ) : (
            <div className={styles.columns}>
              {boardColumns.map((column) => (
                <div key={column} className={styles.columnHead}>
                  <ColumnTitle column={column} />
                  <span className={look.muted}>{countIn(column)}</span>
                  {column === 'Done' && clearButton}
                </div>
              ))}
            </div>
          )}
          <Lanes
            cards={staged}
            laneType={laneType}
            onlyColumn={isNarrow ? shownColumn : undefined}
          />
        </div>
      )}
    </>
  );
}

/**
 * The icon is hidden from screen readers, as the text beside it already names the column.
 */
function ColumnTitle({ column }: { column: BoardColumn }) {
  return (
    <span className={look.line}>
      <span className={look.line} aria-hidden="true">
        <IssueStatusIcon title={column} />
      </span>
      <strong>{column}</strong>
    </span>
  );
}

interface LanesProps {
  cards: Issue[];
  laneType: IssueType | undefined;
  /**
   * Undefined on wide screens, where the lanes show all columns.
   */
  onlyColumn: BoardColumn | undefined;
}

function Lanes({ cards, laneType, onlyColumn }: LanesProps) {
  const { issues, statuses, params } = useIssuesLayout();
  const lanes = useMemo(
    () => groupBoardLanes(cards, issues, laneType?.id),
    [cards, issues, laneType],
  );
  // Holds an id instead of the issue, so each render looks up the current record.
  const [focusedId, setFocusedId] = useState<number | null>(null);
  // A ref, because setting it must not cause a render; a card reads it when it mounts.
  const movedByMenu = useRef<number>(null);
  // State, unlike the ref above, because the columns have to render again to reach the moved card.
  const [movedId, setMovedId] = useState<number>();

  const update = useUpdateIssue();
  const drop = (id: string, column: BoardColumn) => {
    const issue = issueWithId(Number(id), issues);
    // A column's name doubles as the title of the status that its cards receive.
    const status = statusTitled(column, statuses);
    // Dropping a card on the column of its present status sends nothing, and neither does an
    // unknown id or a column without a matching status.
    if (!issue || !status || issue.status_id === status.id) return;
    update.mutate({ issue, patch: { status_id: status.id } });
  };

  // The list grows card by card: a lane is rendered once its first card is needed.
  const keys = lanes.flatMap(({ key, items }) => [
    key,
    ...items.slice(0, cardsAtOnce * boardColumns.length).map(({ id }) => id),
  ]);
  // For lane A with two cards followed by lane B, `keys` begins with A, its two cards and B, so A
  // starts at 0 and B at 3.
  const startOf = (lane: Lane | undefined) => (lane ? keys.indexOf(lane.key) : 0);
  // The length ends at the last lane's own key, since growing past it would reveal no further
  // lane. Without lanes it is 0 + 1 = 1.
  const { shown, end } = useGrowingList(startOf(lanes.at(-1)) + 1, {
    of: String(params),
    step: 6,
    keys,
  });
  // In the example above, B is left out while `shown` is 3 and appears at 4.
  return (
    <>
      {lanes
        .filter((lane) => startOf(lane) < shown)
        .map((lane) => (
          <BoardLane
            key={lane.key}
            lane={lane}
            laneType={laneType}
            onlyColumn={onlyColumn}
            focused={issueWithId(focusedId, issues)}
            movedByMenu={movedByMenu}
            movedId={movedId}
            onMove={setMovedId}
            onFocus={setFocusedId}
            onDrop={drop}
          />
        ))}
      {end}
    </>
  );
}
