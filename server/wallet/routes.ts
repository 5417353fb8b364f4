/*
 * Connects the wallet's HTTP paths to the methods of Wallet. A handler builds a Wallet for the
 * signed-in user, checks the body if it needs one, and wraps the result in data. Rules that depend
 * on stored records are enforced in Wallet, not here.
 */
import type { Request, Routes } from '../family.ts';
import { readBody, userOf } from '../requests.ts';
import { entry, newAccount, newCategory, newGoal } from './bodies.ts';
import { Wallet } from './wallet.ts';

export const walletRoutes: Routes = (api, { store }) => {
  // Built anew for each request, because the owner is fixed when a Wallet is constructed.
  const mine = (c: Request) => new Wallet(store, userOf(c));

  api.get('/accounts', (c) => c.json({ data: mine(c).accounts() }));
  api.get('/transactions', (c) => c.json({ data: mine(c).transactions() }));
  api.get('/goals', (c) => c.json({ data: mine(c).goals() }));
  api.get('/categories', (c) => c.json({ data: mine(c).categories() }));

  api.post('/accounts', async (c) =>
    c.json({ data: mine(c).addAccount(await readBody(c, newAccount)) }, 201),
  );
  api.post('/goals', async (c) =>
    c.json({ data: mine(c).addGoal(await readBody(c, newGoal)) }, 201),
  );
  api.post('/categories', async (c) =>
    c.json({ data: mine(c).addCategory(await readBody(c, newCategory)) }, 201),
  );
  api.post('/transactions', async (c) =>
    c.json({ data: mine(c).addTransaction(await readBody(c, entry)) }, 201),
  );
  // Replaces the entry as a whole, so the body has the same schema as for adding one.
  api.put('/transactions/:id', async (c) =>
    c.json({ data: mine(c).changeTransaction(c.req.param('id'), await readBody(c, entry)) }),
  );
  // Sets a flag instead of erasing, so that the restore route can undo it under the same id.
  api.delete('/transactions/:id', (c) => {
    mine(c).setRemoved(c.req.param('id'), true);
    return c.body(null, 204);
  });
  api.post('/transactions/:id/restore', (c) => {
    mine(c).setRemoved(c.req.param('id'), false);
    return c.body(null, 204);
  });
};
