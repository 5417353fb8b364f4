/*
 * Connects the addresses of the shopping API to the classes that do the work. Each handler reads
 * and checks its body, calls one method for the signed-in user, and `on` wraps the result as
 * `data`. Failures are not caught here, so they pass on to whatever runs these routes.
 */
import type { Request, Routes } from '../family.ts';
import { readBody, readQuery, userOf } from '../requests.ts';
import * as bodies from './bodies.ts';
import { Months } from './months.ts';
import { Preferences } from './preferences.ts';
import { Purchases } from './purchases.ts';
import { Things } from './things.ts';

export const shoppingRoutes: Routes = (api, services) => {
  // These four make a new object for each request, bound to the user of that request, so no
  // handler can keep one user's object for another.
  const things = (c: Request) => new Things(services, userOf(c));
  const purchases = (c: Request) => new Purchases(services, userOf(c));
  const months = (c: Request) => new Months(services, userOf(c));
  const preferences = (c: Request) => new Preferences(services, userOf(c));
  const id = (c: Request, name = 'id') => c.req.param(name) ?? '';
  /** Every route returns the result of `work`. */
  const on = (method: string, path: string, work: (c: Request) => unknown) =>
    api.on(method, path, async (c) => c.json({ data: await work(c) }));

  // Without a month in the query this passes undefined, and `get` then uses the current month.
  on('GET', '/month', (c) => months(c).get(readQuery(c, bodies.monthQuery).month));
  on('POST', '/month', async (c) => {
    const { month, amount } = await readBody(c, bodies.monthAmount);
    return months(c).setAmount(month, amount);
  });

  // The fixed paths have to be registered before `/:id`. Handlers are tried in order, so
  // `/preferences` would otherwise be read as a thing with the id "preferences".
  on('GET', '/preferences', (c) => preferences(c).list());
  on('POST', '/preferences', async (c) => preferences(c).add(await readBody(c, bodies.preference)));
  on('PUT', '/preferences/:id', async (c) =>
    preferences(c).change(id(c), await readBody(c, bodies.preference)),
  );
  on('DELETE', '/preferences/:id', (c) => preferences(c).remove(id(c)));

  on('GET', '/', (c) => things(c).list());
  on('POST', '/', async (c) => things(c).create(await readBody(c, bodies.newThing)));
  on('GET', '/:id', (c) => things(c).get(id(c)));
  on('PUT', '/:id', async (c) => things(c).change(id(c), await readBody(c, bodies.thing)));
  // Uses the same `change` as the full update, but with one field; the stricter schema does not
  // add "bought" to the stages, as the full one does.
  on('PUT', '/:id/stage', async (c) => things(c).change(id(c), await readBody(c, bodies.stage)));
  on('POST', '/:id/convert', (c) => things(c).change(id(c), { kind: 'need' }));
  on('POST', '/:id/question', async (c) =>
    things(c).answer(id(c), (await readBody(c, bodies.answer)).answer),
  );
  // The body calls it `price`, the thing `your_price`. Null takes the wish away.
  on('PUT', '/:id/your-price', async (c) =>
    things(c).change(id(c), { your_price: (await readBody(c, bodies.yourPrice)).price }),
  );

  on('POST', '/:id/options', async (c) =>
    things(c).addOption(id(c), await readBody(c, bodies.newOption)),
  );
  on('POST', '/:id/options/:option/pick', (c) => things(c).pick(id(c), id(c, 'option')));
  // The body is read before the thing is looked up, so an invalid body is refused even if the
  // thing does not exist.
  on('PUT', '/:id/options/:option/favourite', async (c) => {
    const { favourite } = await readBody(c, bodies.favourite);
    return things(c).favour(id(c), id(c, 'option'), favourite);
  });
  on('PUT', '/:id/options/:option/rule-out', async (c) => {
    const { reason } = await readBody(c, bodies.ruleOut);
    return things(c).ruleOut(id(c), id(c, 'option'), reason);
  });

  // Adding and changing a purchase both return the whole thing, not just the purchase.
  on('POST', '/:id/purchases', async (c) =>
    purchases(c).add(id(c), await readBody(c, bodies.purchase)),
  );
  on('PUT', '/:id/purchases/:purchase', async (c) =>
    purchases(c).change(id(c), id(c, 'purchase'), await readBody(c, bodies.purchase)),
  );
  // Returns the newly created thing, whose id differs from the one in the address.
  on('POST', '/:id/purchases/:purchase/again', (c) =>
    purchases(c).buyAgain(id(c), id(c, 'purchase')),
  );
};
