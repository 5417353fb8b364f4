/*
 * Shows one page of users at a time and lets an admin approve those who are waiting. The page
 * number held here decides which list useUsers reads, and PageTurner changes it. The rows share
 * one approval mutation: its answer supplies the name for the success notice, and its failure
 * shows in SaveFailure. The Access and Action columns are both worked out from is_approved and
 * status.
 */
import { UserCheck } from 'lucide-react';
import { useState } from 'react';
import type { PagedResult } from '#/api/apiRequest.ts';
import type { UserListItem } from '#/api/iamRecords.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { AdminSectionHeader } from '../AdminSectionHeader.tsx';
import { AdminTable } from '../AdminTable.tsx';
import { useApproveUser, useIsApproving, useUsers } from '../client.ts';
import styles from './AccountAccessSection.module.css';

/** The users with an account, and those waiting for approval. */
export function AccountAccessSection() {
  // Counted from 0; PageTurner adds 1 for display.
  const [page, setPage] = useState(0);
  const users = useUsers(page);
  const approval = useApproveUser();
  // Asked once per row, since the shared mutation alone does not tell which user's button should
  // look busy.
  const isApproving = useIsApproving();
  // The name from the latest successful answer. Empty means that no notice shows; turning the page
  // does not clear it.
  const [approved, setApproved] = useState('');
  const actionFor = (user: UserListItem) => (
    <span className={styles.action}>
      {isWaiting(user) ? (
        <Button
          size="sm"
          aria-label={`Approve ${user.name}`}
          busy={isApproving(user)}
          onClick={() => approval.mutateForAnswer(user, ({ name }) => setApproved(name))}
        >
          Approve
        </Button>
      ) : (
        '—'
      )}
    </span>
  );

  return (
    <>
      <AdminSectionHeader
        title="Account access"
        icon={<UserCheck size={18} aria-hidden="true" />}
        caption="Review signup requests. Approved users can sign in with the user role."
      />
      <Loaded read={users} loading="Loading users…" failed="Unable to load users." canRetry>
        {({ page_items, total }) => (
          <>
            <AdminTable
              label="Users"
              columns={[
                { name: 'User', cell: ({ name }) => name },
                { name: 'Role', cell: ({ role }) => (role === 'admin' ? 'Admin' : 'User') },
                { name: 'Access', cell: accessOf },
                { name: 'Action', cell: actionFor },
              ]}
              rows={page_items}
              keyOf={({ id }) => id}
            />
            {total === 0 && <p className={styles.none}>No users found.</p>}
          </>
        )}
      </Loaded>
      <PageTurner page={page} list={users.data} onTurn={setPage} />
      {/* Below the table, so that no button moves away from under the pointer. */}
      {approved && <Notice tone="success">{approved} is approved and can now sign in.</Notice>}
      <SaveFailure saving={approval}>Could not approve this user. Please try again.</SaveFailure>
    </>
  );
}

interface PageTurnerProps {
  page: number;
  /** Undefined while the first page loads, or if a later one failed: "Previous" then still works. */
  list: PagedResult<unknown> | undefined;
  /**
   * Gets the number of the page to show, counted from 0, not a step forward or back.
   */
  onTurn: (page: number) => void;
}

function PageTurner({ page, list, onTurn }: PageTurnerProps) {
  // Without a list, only a later page has somewhere to go back to.
  if (!list && page === 0) return null;
  // Compares the users up to the end of this page with the total. With 20 per page and 41 users,
  // page 1 has a next one (40 < 41), but page 2 does not (60 < 41 is false).
  const hasNext = list !== undefined && (page + 1) * list.page_size < list.total;
  return (
    <div className={styles.pages}>
      <Button variant="ghost" size="sm" disabled={page === 0} onClick={() => onTurn(page - 1)}>
        Previous
      </Button>
      <span>
        Page {page + 1}
        {list && ` · ${list.total} users`}
      </span>
      <Button variant="ghost" size="sm" disabled={!hasNext} onClick={() => onTurn(page + 1)}>
        Next
      </Button>
    </div>
  );
}

/**
 * Both conditions must hold: an unapproved user with another status gets a dash instead of the
 * button.
 */
const isWaiting = ({ is_approved, status }: UserListItem) => !is_approved && status === 'pending';

/**
 * Approval is checked first, so the status counts only for approved users, and there anything but
 * 'active' reads Inactive.
 */
function accessOf({ is_approved, status }: UserListItem): string {
  if (!is_approved) return 'Pending approval';
  return status === 'active' ? 'Approved' : 'Inactive';
}
