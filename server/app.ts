/*
 * Builds the server as one Hono app around a single set of services. Opening it first makes sure
 * that the `demo` account and the samples exist, then adds the routes. Each request passes
 * compression, the token lookup and the write guard, then the public routes, then the sign-in
 * check, and last the routes for signed-in users. That order is the order of registration, so
 * moving a line changes who can reach what.
 */
import { setTimeout } from 'node:timers/promises';
import { Hono } from 'hono';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import { compressedJson } from './compression.ts';
import { families } from './families.ts';
import { type Api, Refusal, type Services } from './family.ts';
import { signedInBy } from './iam/sessions.ts';
import { createUser } from './iam/users.ts';
import { Store } from './store.ts';
import { openVault } from './vault.ts';
import { wholeWrites } from './writes.ts';

export interface AppOptions {
  /** The SQLite file, or ":memory:". */
  file: string;
  /**
   * Tests can set the clock; by default it is the real time.
   */
  now?: () => Date;
  wait?: Services['wait'];
  /** This machine's zone by default. */
  zone?: string;
  accessTokenSeconds?: number;
  say?: (line: string) => void;
  /** The password of the sample account `demo`. */
  demoPassword?: string;
  /** False creates `demo` without records. */
  sample?: boolean;
}

/** Lets tests and the benchmark write records through a family's own rules. */
export interface Inside {
  services: Services;
  /** The id of `demo`. */
  userId: string;
}

/** The small server: a function from request to response, with one store. */
export function createApp(options: AppOptions): Api & Inside {
  // The default `wait` uses a timer with `ref: false`, so a pending wait doesn't keep the process
  // running.
  const services: Services = {
    store: new Store(options.file),
    vault: openVault(options.file),
    now: options.now ?? (() => new Date()),
    wait: options.wait ?? ((ms) => setTimeout(ms, undefined, { ref: false })),
    zone: options.zone ?? deviceTimeZone() ?? 'UTC',
    accessTokenSeconds: options.accessTokenSeconds ?? 300,
    say: options.say ?? console.log,
  };
  try {
    const userId = services.store.together(() => prepareDemo(services, options));
    return Object.assign(routeRequests(services), { services, userId });
  } catch (error) {
    // The caller gets no app when this fails, so nobody else could close the store.
    services.store.close();
    throw error;
  }
}

function routeRequests(services: Services): Api {
  const app: Api = new Hono();
  // Every entry of a family gets its own small app, mounted under its path. A family without the
  // asked part adds nothing.
  const addFamilies = (part: 'routes' | 'publicRoutes') => {
    for (const [path, routes] of families.flatMap((family) => Object.entries(family[part] ?? {}))) {
      const api: Api = new Hono();
      for (const add of routes) add(api, services);
      app.route(`/api/v1/${path}`, api);
    }
  };
  // A `Refusal` carries its own status and text for the client. Other errors are logged and
  // answered in general words, so their details stay on the server.
  app.onError((error, c) => {
    if (error instanceof Refusal) return c.json({ detail: error.detail }, error.status);
    console.error(error);
    return c.json({ message: 'Something went wrong on the server.' }, 500);
  });

  app.use('/api/v1/*', compressedJson);
  // Only notes who is asking. A request without a valid session goes on, because the public routes
  // have to work for it.
  app.use('/api/v1/*', (c, next) => {
    const token = c.req.header('Authorization')?.replace(/^Bearer /, '') ?? '';
    const signedIn = signedInBy(services, token);
    if (signedIn) c.set('signedIn', signedIn);
    return next();
  });
  // Has to stand before both groups of routes, or their saves would run outside it.
  app.use('/api/v1/*', wholeWrites(services.store));
  addFamilies('publicRoutes');
  // Public routes have already answered by now, so this stops only requests for the others. An
  // unknown path also gets a 401 here when nobody is signed in.
  app.use('/api/v1/*', (c, next) => {
    if (!c.get('signedIn')) throw new Refusal(401, 'Sign in first');
    return next();
  });
  addFamilies('routes');
  // Comes last, as it would otherwise answer in place of the routes.
  app.all('/api/*', () => {
    throw new Refusal(404, 'The small server does not answer this.');
  });
  return app;
}

/** Creates the account `demo` and writes each sample once, even into a file that is older than it. */
function prepareDemo(services: Services, { demoPassword = 'demo', sample = true }: AppOptions) {
  // Remembers the account under `account` and each written sample under its own name, so no sample
  // may be called `account`.
  const sampled = services.store.records<{ userId: string }>('sampled', 'server');
  const userId =
    sampled.get('account')?.userId ??
    createUser(
      services,
      { username: 'demo', password: demoPassword },
      { role: 'admin', is_approved: true, status: 'active' },
    ).id;
  sampled.save('account', { userId });
  // With samples off none is marked as written, so a later start with samples on still adds them.
  const samples = sample ? families.flatMap((family) => Object.entries(family.samples ?? {})) : [];
  for (const [name, write] of samples.filter(([name]) => !sampled.get(name))) {
    write(services, userId);
    // Marked only after the write has succeeded.
    sampled.save(name, { userId });
  }
  return userId;
}
