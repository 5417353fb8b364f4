/*
 * Lists users for administrators and approves them by id. Both routes pass `adminsOnly` before
 * their own code runs. The list is cut into pages after each user has been reduced to the fields
 * that it shows.
 */
import type { UserListItem } from '#/api/iamRecords.ts';
import { adminsOnly, found, type Routes } from '../family.ts';
import { pageOf } from '../requests.ts';
import { changeUser, type User, usersOf } from './users.ts';

/** The administrator's list of users, who can sign in once they are approved in it. */
export const approvalRoutes: Routes = (api, { store }) => {
  api.get('/user/', adminsOnly, (c) =>
    c.json({ data: pageOf(c, usersOf(store).list().map(listItemOf)) }),
  );
  api.post('/user/:id/approve', adminsOnly, (c) => {
    const user = found(usersOf(store).get(c.req.param('id')), 'User');
    changeUser(store, user, { is_approved: true, status: 'active' });
    return c.json({ data: { name: user.name } });
  });
};

/**
 * Names each field, so that a field added to `User` stays out of the answer until it is listed
 * here.
 */
function listItemOf({ id, name, role, is_approved, status }: User): UserListItem {
  return { id, name, role, is_approved, status };
}
