/*
 * Lists the users for an administrator and approves those who are waiting.
 */
import type { UserListItem } from '#/api/iamRecords.ts';
import { adminsOnly, type Family, found, pageOf } from './family.ts';
import { changeUser, createUser, type User, usersOf } from './users.ts';

/** The administrator's list of users, who may sign in once they are approved there. */
export const adminUsers: Family = {
  name: 'iam',
  // Each route names `adminsOnly` itself, so the check stays limited to these two paths under
  // `iam`.
  routes: (api, { store }) => {
    api.get('/user/', adminsOnly, (c) =>
      c.json({ data: pageOf(c, usersOf(store).list().map(listItemOf)) }),
    );
    api.post('/user/:id/approve', adminsOnly, (c) => {
      const user = found(usersOf(store).get(c.req.param('id')), 'User');
      // Both fields change together, as the sample's waiting users differ in both.
      changeUser(store, user, { is_approved: true, status: 'active' });
      return c.json({ data: { name: user.name } });
    });
  },
  sample: (services) => {
    for (const username of ['mara', 'tobias']) {
      createUser(
        services,
        { username, password: null },
        { role: 'user', is_approved: false, status: 'pending' },
      );
    }
  },
};

/**
 * Picks the fields by name, so nothing else that a user record holds reaches the list.
 */
function listItemOf({ id, name, role, is_approved, status }: User): UserListItem {
  return { id, name, role, is_approved, status };
}
