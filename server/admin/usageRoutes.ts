/*
 * Answers an administrator's GET requests for searches, tokens and storage, passing the store and,
 * for the first two, a list of days to functions that add up the records.
 */
import { addDays } from '#/ui/dates/dates.ts';
import { adminsOnly, type Request, type Routes } from '../family.ts';
import { searchUsage, storageUsage, tokenUsage, utcDay } from './usage.ts';

/** The usage of the whole instance: web searches, tokens and storage. */
export const usageRoutes: Routes = (api, { store, now }) => {
  api.use(adminsOnly);
  const daysAskedFor = (c: Request) => {
    // An absent, zero or non-numeric `days` counts as 30; 1000 is cut to 365.
    const count = Math.min(365, Math.max(1, Number(c.req.query('days')) || 30));
    const today = utcDay(now());
    // Oldest first and ending today: a count of 3 gives the offsets -2, -1 and 0.
    return Array.from({ length: count }, (_, index) => addDays(today, index - count + 1));
  };
  api.get('/search-usage', (c) => c.json({ data: searchUsage(store, daysAskedFor(c)) }));
  api.get('/token-usage', (c) => c.json({ data: tokenUsage(store, daysAskedFor(c)) }));
  api.get('/storage', (c) => c.json({ data: storageUsage(store) }));
};
