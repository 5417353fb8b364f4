import type { DashboardsDocument } from '#/shell/home/dashboards.ts';
import type { Store } from '../store.ts';

/** One document per user, with the id `all`. */
export const dashboardsOf = (store: Store, owner: string) =>
  store.records<DashboardsDocument>('dashboards', owner);
