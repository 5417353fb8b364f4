/*
 * Draws the saved roles in sections, one for each standing, with the number of roles in its
 * heading. The groups read from the client pass through two delays, first until the page is at
 * rest and then to low priority, before a growing list limits how many roles are drawn. The total
 * skips both delays, so the text for an empty list depends on the response and not on groups that
 * are still held back.
 */
import { memo, useDeferredValue } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import { useAtRestOnPage } from '#/ui/page/rest.ts';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { reopen, useRolesByStanding } from '../client.ts';
import { firstOfGroups } from '../firstOfGroups.ts';
import { JobActionButton } from '../JobActions.tsx';
import { JobsLoadState } from '../JobsLoadState.tsx';
import { JobsPageFrame } from '../JobsPageFrame.tsx';
import look from '../jobs.module.css';
import { RoleCard } from '../RoleCard.tsx';
import { type ListedRole, type RolesByStanding, standingLabels } from '../records.ts';

/** All saved roles, grouped by their standing. */
export function RolesPage() {
  return (
    <JobsPageFrame title="Roles">
      <JobsLoadState read={useRolesByStanding()}>{(roles) => <Groups {...roles} />}</JobsLoadState>
    </JobsPageFrame>
  );
}

function Groups({ total, groups: read }: RolesByStanding) {
  // A reopened role moves to the top, and everything below it with it.
  const atRest = useAtRestOnPage(read);
  // Rendered at low priority, not in the frame that received the response.
  const groups = useDeferredValue(atRest, []);
  // The length is counted in roles and not in groups: groups of 4 and 3 roles give 7. On the first
  // render the deferred groups are empty, so it starts at 0.
  const list = useGrowingList(
    groups.reduce((sum, { roles }) => sum + roles.length, 0),
    { step: 5 },
  );
  return (
    <>
      <p className={look.subtle}>All {total} saved roles, grouped by where they stand.</p>
      {firstOfGroups(groups, ({ roles }) => roles.length, list.shown).map(({ group, shown }) => {
        // A standing without a label is shown by its raw value.
        const label = standingLabels[group.standing] ?? group.standing;
        return (
          <section key={group.standing} className={look.stack} aria-label={label}>
            <h2 className={look.heading}>
              {label} · {group.total}
            </h2>
            {group.roles.slice(0, shown).map((job) => (
              <Role key={job.uuid} job={job} part={list.part} />
            ))}
          </section>
        );
      })}
      {list.end}
      {total === 0 && <p>Paste a link on Jobs to save your first role.</p>}
    </>
  );
}

interface RoleProps {
  job: ListedRole;
  part: string | undefined;
}

/**
 * Memoised so that growing the list doesn't render again the rows whose job and part stay the
 * same.
 */
const Role = memo(function Role({ job, part }: RoleProps) {
  return (
    <div className={classes(look.tight, part)}>
      <RoleCard job={job} showStanding />
      {job.closed_reason && (
        <div>
          <JobActionButton variant="ghost" size="sm" className={look.wraps} action={reopen(job)}>
            Reopen {job.title}
          </JobActionButton>
        </div>
      )}
    </div>
  );
});
