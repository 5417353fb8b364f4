import * as z from 'zod/mini';
import type { DashboardsDocument } from '#/shell/home/dashboards.ts';
import type { Routes } from '../family.ts';
import { readBody, userOf } from '../requests.ts';
import { dashboardsOf } from './stored.ts';

/** The layout of Home and of the user's dashboards: one document, stored and returned as a whole. */
export const dashboardRoutes: Routes = (api, { store }) => {
  api.get('/user/me/dashboards', (c) => {
    return c.json({ data: dashboardsOf(store, userOf(c)).get('all') ?? null });
  });
  api.put('/user/me/dashboards', async (c) => {
    dashboardsOf(store, userOf(c)).save('all', await readBody(c, documentBody));
    return c.body(null, 204);
  });
  api.delete('/user/me/dashboards', (c) => {
    dashboardsOf(store, userOf(c)).remove('all');
    return c.body(null, 204);
  });
};

/** The client validates each field itself, so only the document's outline is checked here. */
const documentBody = z.custom<DashboardsDocument>(
  (value) => z.looseObject({ version: z.literal(2) }).safeParse(value).success,
);
