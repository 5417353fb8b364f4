import { UserCheck } from 'lucide-react';
import { useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import type { UserListItem } from '#/api/iamRecords.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { AdminSectionHeader } from '../AdminSectionHeader.tsx';
import { AdminTable } from '../AdminTable.tsx';
import { useApproveUser, useUsers } from '../client.ts';
import styles from './AccountAccessSection.module.css';

/** Who has an account, and who waits for one. */
export function AccountAccessSection() {
  const [page, setPage] = useState(0);
  const approval = useApproveUser();
  const [approved, setApproved] = useState('');
  return (
    <>
      <AdminSectionHeader
        title="Account access"
        icon={<UserCheck size={18} aria-hidden="true" />}
        caption="Review signup requests. Approved users can sign in with the user role."
      />
      <Loaded
        read={useUsers(page)}
        loading="Loading users…"
        failed="Unable to load users."
        canRetry
      >
        {({ page_items, page_size, total }) => (
          <>
            <AdminTable
              label="Users"
              columns={[
                { name: 'User', cell: ({ name }) => name },
                { name: 'Role', cell: ({ role }) => (role === 'admin' ? 'Admin' : 'User') },
                { name: 'Access', cell: accessOf },
                {
                  name: 'Action',
                  cell: (user) =>
                    isWaiting(user) ? (
                      <Button
                        size="sm"
                        aria-label={`Approve ${user.name}`}
                        disabled={approval.isPending}
                        onClick={() =>
                          approval.mutate(user.id, { onSuccess: ({ name }) => setApproved(name) })
                        }
                      >
                        Approve
                      </Button>
                    ) : (
                      '—'
                    ),
                },
              ]}
              rows={page_items}
              keyOf={({ id }) => id}
            />
            {total === 0 && <p className={styles.none}>No users found.</p>}
            <div className={styles.pages}>
              <Button
                variant="ghost"
                size="sm"
                disabled={page === 0}
                onClick={() => setPage(page - 1)}
              >
                Previous
              </Button>
              <span>
                Page {page + 1} · {total} users
              </span>
              <Button
                variant="ghost"
                size="sm"
                disabled={(page + 1) * page_size >= total}
                onClick={() => setPage(page + 1)}
              >
                Next
              </Button>
            </div>
          </>
        )}
      </Loaded>
      {/* Below the table, so that no button moves away under the pointer. */}
      {approved && <Notice tone="success">{approved} is approved and can now sign in.</Notice>}
      {approval.isError && (
        <Notice tone="error">
          {errorText(approval.error, 'Could not approve this user. Please try again.')}
        </Notice>
      )}
    </>
  );
}

const isWaiting = ({ is_approved, status }: UserListItem) => !is_approved && status === 'pending';

function accessOf({ is_approved, status }: UserListItem): string {
  if (!is_approved) return 'Pending approval';
  return status === 'active' ? 'Approved' : 'Inactive';
}
