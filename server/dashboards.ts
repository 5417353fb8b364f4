import * as z from 'zod/mini';
import type { DashboardsDocument } from '#/shell/home/dashboards.ts';
import { type Family, readBody } from './family.ts';

/** The layout of Home and of the user's dashboards: one document, stored and given back whole. */
export const dashboards: Family = {
  name: 'iam',
  routes: (api, { store }) => {
    const documents = (userId: string) => store.records<DashboardsDocument>('dashboards', userId);

    api.get('/user/me/dashboards', (c) => {
      const stored = documents(c.get('signedIn').userId).get('all');
      return c.json({ data: stored ?? null });
    });
    api.put('/user/me/dashboards', async (c) => {
      documents(c.get('signedIn').userId).save('all', await readBody(c, documentBody));
      return c.body(null, 204);
    });
    api.delete('/user/me/dashboards', (c) => {
      documents(c.get('signedIn').userId).remove('all');
      return c.body(null, 204);
    });
  },
};

/** The client checks each field itself; here only the document's outline counts. */
const documentBody = z.custom<DashboardsDocument>(
  (value) => z.looseObject({ version: z.literal(2) }).safeParse(value).success,
);
