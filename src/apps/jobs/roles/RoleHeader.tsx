/*
 * Heads the page of a role with its company, title, place and fit, followed by a button that tells
 * where the role stands. The button opens a dialog in which the stage and the next step can be
 * changed. The dialog works on the same job as the header, so both show a change once a new job is
 * passed in.
 */
import { ArrowRight } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { Dialog, DialogContent, DialogTrigger } from '#/ui/dialogs/Dialog.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { FailedActionInDialog } from '../JobActions.tsx';
import look from '../jobs.module.css';
import { companyPath } from '../paths.ts';
import type { JobRole } from '../records.ts';
import { placeText, standingLabel } from '../texts.ts';
import { NextStepPanel } from './NextStepPanel.tsx';
import styles from './RoleHeader.module.css';
import { StageControl } from './StageControl.tsx';
import { roleStandingText } from './timeline.ts';

export function RoleHeader({ job }: { job: JobRole }) {
  const [open, setOpen] = useState(false);
  // The score is compared with null because 0 is a valid score and must still get its ring. The
  // button prefers the text from roleStandingText and uses the general label of the standing when
  // there is none.
  return (
    <div className={look.stack}>
      <PageHeader
        eyebrow={
          <Link className={look.link} to={companyPath(job.company_uuid)}>
            {job.company_name} <ArrowRight size={14} aria-hidden="true" />
          </Link>
        }
        title={job.title}
        summary={placeText(job)}
        actions={job.fit_score !== null && <FitRing score={job.fit_score} />}
      />
      <Dialog open={open} onOpenChange={setOpen}>
        <DialogTrigger>
          <button type="button" className={styles.stage} aria-label="Change stage">
            <span className={classes(styles.dot, job.standing === 'in_talks' && styles.talking)} />
            {roleStandingText(job) ?? standingLabel(job)}
          </button>
        </DialogTrigger>
        <DialogContent title="Stage and next step" sheet className={styles.popup}>
          <div className={classes(look.text, styles.dialog)}>
            <FailedActionInDialog uuid={job.uuid} />
            <StageControl job={job} />
            <NextStepPanel job={job} />
          </div>
        </DialogContent>
      </Dialog>
    </div>
  );
}

function FitRing({ score }: { score: number }) {
  // Both circles share this shape. The radius of 21 plus half the stroke, 1.5, makes 22.5, which
  // fits within the 24 from the centre to the edge.
  const ring = { cx: 24, cy: 24, r: 21, strokeWidth: 3, fill: 'none', stroke: 'currentColor' };
  // A pathLength of 100 lets the dash be given in percent whatever the radius: a score of 7.5
  // draws 75 of 100. A circle's path starts at the right, so it is turned back by 90 degrees to
  // start at the top.
  return (
    <svg
      className={styles.ring}
      viewBox="0 0 48 48"
      role="img"
      aria-label={`Fit ${score.toFixed(1)} out of 10`}
    >
      <circle {...ring} opacity={0.12} />
      <circle
        {...ring}
        pathLength={100}
        strokeDasharray={`${score * 10} 100`}
        strokeLinecap="round"
        transform="rotate(-90 24 24)"
      />
      <text x={24} y={24} textAnchor="middle" dominantBaseline="central">
        {score.toFixed(1)}
      </text>
    </svg>
  );
}
