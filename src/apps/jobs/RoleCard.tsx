/*
 * Draws one role as a panel that links to the page of that role. The card keeps no state: what it
 * shows is derived from `job` and `profile`, mostly worded by the helpers from `texts.ts`.
 */
import { memo } from 'react';
import { dotted } from '#/ui/kit/texts.ts';
import { Panel } from '#/ui/page/Panel.tsx';
import { FindingFlags } from './Flags.tsx';
import look from './jobs.module.css';
import { PayBar } from './PayBar.tsx';
import { rolePath } from './paths.ts';
import styles from './RoleCard.module.css';
import type { JobsProfile, ListedRole } from './records.ts';
import { fitText, isLate, nextStepText, placeText, roleAtCompany, standingLabel } from './texts.ts';

interface RoleCardProps {
  job: ListedRole;
  profile?: JobsProfile;
  /**
   * Adds the line with the standing and the next step, in the warning style if `isLate` holds for
   * the job.
   */
  showStanding?: boolean;
}

/**
 * `memo` compares props shallowly, so a changed role has to arrive as a new object to be drawn
 * again.
 */
export const RoleCard = memo(function RoleCard({ job, profile, showStanding }: RoleCardProps) {
  return (
    <Panel
      name={job.company_name}
      label={roleAtCompany(job)}
      href={rolePath(job.uuid)}
      value={fitText(job)}
    >
      <div className={styles.card}>
        <h3>{job.title}</h3>
        <PayBar job={job} profile={profile} />
        <p className={look.subtle}>{placeText(job)}</p>
        <FindingFlags findings={job.findings} />
        {!job.judged_at && <p className={look.subtle}>Not judged yet</p>}
        {showStanding && (
          <p className={isLate(job) ? look.warning : undefined}>
            {dotted(standingLabel(job), nextStepText(job))}
          </p>
        )}
      </div>
    </Panel>
  );
});
