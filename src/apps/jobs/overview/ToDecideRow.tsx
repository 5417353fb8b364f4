/*
 * Shows one company that has roles to decide on, in a form that depends on the width. A narrow
 * screen gets role cards, and a wide one gets a row of columns that opens to a verdict. The first
 * role of the group leads, and the others go into a fold. ToDecideRow remembers which role is
 * open, Verdict reads that role's assessment, and DecideButtons offers the two decisions.
 */
import { memo, useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { classes } from '#/ui/kit/classes.ts';
import { plural } from '#/ui/kit/plural.ts';
import { moveTo, pass, useRole } from '../client.ts';
import { FindingFlags, FindingsList } from '../Flags.tsx';
import { Fold } from '../Fold.tsx';
import { JobActionButton } from '../JobActions.tsx';
import { JobsLoadState } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import { PayBar } from '../PayBar.tsx';
import { rolePath } from '../paths.ts';
import { RoleCard } from '../RoleCard.tsx';
import type { JobsOverview, JobsProfile, ListedRole } from '../records.ts';
import { fitText, roleAtCompany } from '../texts.ts';
import styles from './ToDecide.module.css';

interface ToDecideRowProps {
  group: JobsOverview['to_decide'][number];
  profile: JobsProfile;
  isWide: boolean;
}

/** A company's best role, with its other roles collapsed. */
export const ToDecideRow = memo(function ToDecideRow({ group, profile, isWide }: ToDecideRowProps) {
  /** The role of which the verdict is open. Once that is decided, another one takes its place. */
  const [opened, setOpened] = useState<string>();
  // The order of group.roles matters: the first one leads and nothing is sorted here. Of three
  // roles, one leads and two are folded away.
  const [lead, ...others] = group.roles;
  // This has to stay below useState, since hooks must run in the same order on every render, also
  // for a group without roles.
  if (!lead) return null;
  // Comparing uuids, and not keeping a plain yes or no, closes the row by itself when another role
  // takes the lead.
  const open = opened === lead.uuid;
  const { name } = group.company;
  const more = `${plural(others.length, 'more role')} at ${name}`;

  // The narrow layout has no verdict to open. The folded cards show their standing, which the
  // leading card leaves out.
  if (!isWide) {
    return (
      <div className={look.tight}>
        <RoleCard job={lead} profile={profile} />
        {others.length > 0 && (
          <Fold title={more}>
            {others.map((job) => (
              <RoleCard key={job.uuid} job={job} profile={profile} showStanding />
            ))}
          </Fold>
        )}
      </div>
    );
  }
  // The whole row of columns is one button. The verdict and the fold stand next to it and not
  // inside it, because they hold links and buttons, which HTML doesn't allow within a button. A
  // role without judged_at says that it isn't judged yet, so that missing findings aren't taken
  // for a good result.
  return (
    <div className={styles.row}>
      <button
        type="button"
        className={classes(look.pressable, styles.columns)}
        aria-label={`Read verdict for ${name}`}
        aria-expanded={open}
        onClick={() => setOpened(open ? undefined : lead.uuid)}
      >
        <span className={look.tight}>
          <b>{name}</b>
          <span className={look.subtle}>{lead.title}</span>
        </span>
        <span className={classes(look.figure, styles.fit)}>{fitText(lead)}</span>
        <PayBar job={lead} profile={profile} stacked />
        <span className={look.tight}>
          {[lead.location, lead.work_mode].filter(Boolean).join(', ')}
          <span className={styles.hint}>{lead.location_note}</span>
        </span>
        {lead.judged_at ? (
          <FindingFlags findings={lead.findings} board />
        ) : (
          <span className={look.subtle}>Not judged yet</span>
        )}
      </button>
      {open && <Verdict job={lead} />}
      {others.length > 0 && (
        <Fold title={more}>
          {others.map((job) => (
            <p key={job.uuid} className={look.row}>
              <Link className={look.link} to={rolePath(job.uuid)}>
                {job.title}
              </Link>
              <span className={look.figure}>{fitText(job)}</span>
            </p>
          ))}
        </Fold>
      )}
    </div>
  );
});

/**
 * Mounted only while the row is open, so the full role is not asked for by rows that stay closed.
 */
function Verdict({ job }: { job: ListedRole }) {
  // Just the summary waits for that read; the findings come with the listed role and show at once.
  // A missing assessment and an empty summary both read "Not judged yet."
  return (
    <div className={classes(look.pair, styles.verdict)}>
      <div className={look.stack}>
        <JobsLoadState read={useRole(job.uuid)} room="verdict" guess={42}>
          {({ assessment }) => <p>{assessment?.summary || 'Not judged yet.'}</p>}
        </JobsLoadState>
        <div className={look.row}>
          {job.standing === 'to_decide' && <DecideButtons job={job} />}
          <Link className={look.link} to={rolePath(job.uuid)}>
            Open the role →
          </Link>
        </div>
      </div>
      <FindingsList
        findings={job.findings}
        name={roleAtCompany(job)}
        companyName={job.company_name}
      />
    </div>
  );
}

/**
 * Drawn only for a role whose standing is still to_decide, so an open verdict offers no decision
 * that was already made.
 */
function DecideButtons({ job }: { job: ListedRole }) {
  const navigate = useNavigate();
  // "Go for it" moves the role to shortlisted and leaves the user on this page. "Pass" also hands
  // over a way to the role's own page.
  return (
    <>
      <JobActionButton size="sm" action={moveTo(job, 'shortlisted')}>
        Go for it
      </JobActionButton>
      <JobActionButton
        size="sm"
        variant="secondary"
        action={pass(job)}
        // There the user can say why.
        open={() => navigate(rolePath(job.uuid))}
      >
        Pass
      </JobActionButton>
    </>
  );
}
