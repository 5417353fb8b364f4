/*
 * Shows the things to do before or after a visit, with their progress, a checkbox for each and a
 * form for adding more. One read holds the tasks of both phases and the ids of linked issues, and
 * the phase picks its part. Ticking a row saves through a mutation of its own, so a failure is
 * reported at that row.
 */
import { errorText } from '#/api/ApiError.ts';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useTickIssue } from '../client.ts';
import { IssueLink } from '../IssueLink.tsx';
import page from '../issue/issue.module.css';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import type { DatedIssue, Issue, TaskPhase } from '../records.ts';
import { dateText } from '../when/dateText.ts';
import { AddThingToDoForm } from './AddThingToDoForm.tsx';
import { useVisitTasks } from './client.ts';

export function ThingsToDoSection({ issue, phase }: { issue: Issue; phase: TaskPhase }) {
  const read = useVisitTasks(issue, useIssuesLayout().issues);
  // The tasks are taken outside the loading wrapper because the heading needs them too. Until they
  // are loaded the list is empty and the progress reads "0 of 0 done".
  const tasks = read.data?.[phase] ?? [];
  const done = tasks.filter(({ state }) => state === 'done').length;
  const progress = `${done} of ${tasks.length} done`;
  const title = phase === 'before' ? 'Before the visit' : 'After the visit';
  return (
    <section className={look.stack} aria-label={title}>
      <div className={look.head}>
        <h2 className={look.heading}>{title}</h2>
        <span className={look.muted}>{progress}</span>
      </div>
      {phase === 'before' && <ProgressBar label={progress} value={done} max={tasks.length} />}
      <Loaded
        read={read}
        room={title}
        loading="Loading things to do…"
        failed={errorText(read.error, 'Could not load things to do.')}
      >
        {({ linked_ids }) => (
          <ul className={look.list}>
            {tasks.map((task) => (
              <ThingToDoRow key={task.id} task={task} linked={linked_ids.includes(task.id)} />
            ))}
          </ul>
        )}
      </Loaded>
      <AddThingToDoForm issue={issue} phase={phase} />
    </section>
  );
}

/**
 * The checkbox of a linked issue is disabled, because its tick follows the state of that issue. A
 * row without an identifier was added but isn't confirmed yet, so it is inert: it can't be ticked
 * or opened.
 */
function ThingToDoRow({ task, linked }: { task: DatedIssue; linked: boolean }) {
  const tick = useTickIssue(task.id);
  // While a tick is being saved, the requested value is shown instead of the stored one. A task
  // that is "ready" thus appears ticked at the press, and if the save fails it falls back to its
  // stored state.
  const done = tick.isPending ? tick.variables.done : task.state === 'done';
  return (
    <li inert={!task.identifier}>
      <div className={look.row}>
        <Checkbox
          label={task.name}
          hideLabel
          className={page.tick}
          checked={done}
          disabled={linked}
          onChange={(checked) => tick.mutate({ done: checked })}
        />
        <div className={look.fills}>
          <IssueLink issue={task} className={classes(done && look.struck)} />
          {task.scheduled_on && <p className={look.small}>{dateText(task)}</p>}
          {linked && <p className={look.small}>Ticks itself when that issue is Done</p>}
        </div>
      </div>
      <SaveFailure saving={tick}>Could not change this task.</SaveFailure>
    </li>
  );
}
