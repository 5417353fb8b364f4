/*
 * Lets the user decide what a newer shipped text means for their override. The page reads the
 * change for the skill in the address and passes it, with its fetching state and refetch, to the
 * review. The review sets the new shipped text against its base on wide screens, and the merged
 * text against the current override on all screens. One shared mutation sends the choice, and its
 * success replaces this page with the skill's page.
 */
import { useMemo } from 'react';
import { Link, useNavigate } from 'react-router';
import { ApiError } from '#/api/ApiError.ts';
import { useFailureText } from '#/api/failureView.ts';
import { useApps } from '#/ui/app/knownApps.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import { bringOnView } from '#/ui/kit/whenDrawn.ts';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { useChooseSkillChange, useSkill, useSkillChange } from './client.ts';
import { diffLines } from './diffLines.ts';
import { LineDiffView } from './LineDiffView.tsx';
import parts from './parts.module.css';
import { formatDayMonth, type SkillChange, type SkillChangeChoice, skillPath } from './records.ts';
import styles from './SkillChangePage.module.css';
import { SkillFrame, useSkillName } from './SkillFrame.tsx';
import { skillApp } from './skillApps.ts';

/** Reviews a newer shipped text of a skill that the user overrides. */
export function SkillChangePage() {
  const name = useSkillName();
  const read = useSkillChange(name);
  // A 404 means that there is nothing to review, so it is told as information and not as an error.
  // It also hides the review when data of an earlier read is still held.
  const isGone = read.error instanceof ApiError && read.error.status === 404;
  return (
    <SkillFrame>
      {read.isPending && <LoadingLine>Merging Ostrel's change…</LoadingLine>}
      {read.isError && (
        <div className={styles.missing}>
          <Notice tone={isGone ? 'info' : 'error'}>
            {isGone ? 'There is no newer Ostrel text to review.' : 'Could not load this change.'}
          </Notice>
          <Button variant="ghost" onClick={() => read.refetch()}>
            Retry
          </Button>
          <Link to={skillPath(name)} className={parts.link}>
            Back to skill
          </Link>
        </div>
      )}
      {read.data && !isGone && (
        <Review name={name} change={read.data} isReading={read.isFetching} reread={read.refetch} />
      )}
    </SkillFrame>
  );
}

/**
 * What the review and the merged text both need. The result of reread is ignored, hence unknown.
 */
interface MergeProps {
  change: SkillChange;
  isReading: boolean;
  reread: () => unknown;
}

/**
 * Takes the name apart from the rest, so that the remaining props can be handed on to
 * MergedOverride unchanged.
 */
function Review({ name, ...merge }: MergeProps & { name: string }) {
  const { change, isReading } = merge;
  const { ostrel, base } = change;
  const navigate = useNavigate();
  const narrow = useNarrowScreen();
  // Used only for the heading and the app label, so the review does not wait for this read.
  const skill = useSkill(name).data;
  const app = skillApp(useApps().appRegistry, skill?.app).label;
  const choose = useChooseSkillChange(name);
  // Replaces the history entry, so that Back does not reopen a change that has already been
  // decided.
  const leave = () => navigate(skillPath(name), { replace: true });
  const failure = useFailureText(choose, 'Could not save your choice. Try again.');

  // Builds one button for either layout: the wide header ends with "add", the narrow list starts
  // with it. Adding needs a merged text and is blocked during a read, since that text may be about
  // to change. Keeping and removing stay possible without a merge. The version id tells the server
  // which shipped text the user was looking at.
  const button = (choice: SkillChangeChoice) => (
    <Button
      key={choice}
      variant={choice === 'add' ? 'primary' : 'ghost'}
      busy={choose}
      disabled={choice === 'add' && (change.merged === null || isReading)}
      onClick={() => choose.mutate({ choice, ostrel_version_id: ostrel.id }, leave)}
    >
      {choiceLabels[choice]}
    </Button>
  );

  return (
    <>
      <PageHeader
        eyebrow={narrow ? skill?.title : `Skills · ${app} · ${skill?.title ?? ''}`}
        title={`Ostrel's change, ${formatDayMonth(ostrel.date)}`}
        actions={!narrow && (['keep', 'remove', 'add'] as const).map(button)}
      />
      {change.change_note && <p className={styles.changeNote}>{change.change_note}</p>}
      {failure && (
        <Notice tone="error" ref={bringOnView}>
          {failure}
        </Notice>
      )}
      <div className={styles.texts}>
        {!narrow && (
          <section className={parts.card}>
            <header className={parts.row}>
              <h2 className={parts.label}>OSTREL'S TEXT</h2>
              <span className={parts.note}>
                {formatDayMonth(base.date)} → {formatDayMonth(ostrel.date)}
              </span>
            </header>
            <LineDiffView active={ostrel.body} compared={base.body} markdown collapse={false} />
          </section>
        )}
        <MergedOverride {...merge} />
      </div>
      {narrow && (
        <div className={styles.choices}>{(['add', 'keep', 'remove'] as const).map(button)}</div>
      )}
    </>
  );
}

const choiceLabels = {
  add: 'Add to my override',
  keep: 'Keep my override',
  remove: 'Remove override',
};

/**
 * Shows the merge result, or a notice with a retry when merged is null. The retry reads the whole
 * change again, so a success also enables the "add" button in the review.
 */
function MergedOverride({ change: { merged, override }, isReading, reread }: MergeProps) {
  const narrow = useNarrowScreen();
  // Counts the lines that only the merged text has, leaving out blank ones: two new rules with an
  // empty line between them count as 2. Hooks must run on every render, so this stands above the
  // null check and diffLines is also given a null merge.
  const added = useMemo(
    () =>
      diffLines(merged, override.body).filter((line) => line.kind === 'active' && line.text.trim()),
    [merged, override.body],
  );
  return (
    <section className={parts.card}>
      <header className={parts.row}>
        <h2 className={parts.label}>YOUR OVERRIDE WITH THE CHANGE</h2>
        {!narrow && (
          <span className={parts.note}>
            your {formatDayMonth(override.date)} text + {plural(added.length, 'line')}
          </span>
        )}
      </header>
      {merged === null ? (
        <div className={styles.missing}>
          <Notice tone="error">
            Chat could not merge Ostrel's change into your override right now.
          </Notice>
          <Button variant="ghost" busy={isReading} onClick={() => reread()}>
            {isReading ? 'Merging…' : 'Retry'}
          </Button>
        </div>
      ) : (
        <LineDiffView active={merged} compared={override.body} markdown collapse={narrow} />
      )}
    </section>
  );
}
