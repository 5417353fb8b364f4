import { Hono } from 'hono';
import { families } from './families.ts';
import { type Api, Refusal, type Services } from './family.ts';
import { signedInBy } from './signIn.ts';
import { Store } from './store.ts';
import { createUser } from './users.ts';
import { openVault } from './vault.ts';

export interface AppOptions {
  /** The SQLite file, or ":memory:". */
  file: string;
  now?: () => Date;
  accessTokenSeconds?: number;
  say?: (line: string) => void;
  /** The password of the sample account `demo`. */
  demoPassword?: string;
}

/** The small server: one function from a request to an answer, over one store. */
export function createApp(options: AppOptions): Api {
  const services: Services = {
    store: new Store(options.file),
    vault: openVault(options.file),
    now: options.now ?? (() => new Date()),
    accessTokenSeconds: options.accessTokenSeconds ?? 300,
    say: options.say ?? console.log,
  };
  writeSampleData(services, options.demoPassword ?? 'demo');

  const app: Api = new Hono();
  const addFamilies = (part: 'routes' | 'publicRoutes') => {
    for (const family of families) {
      const api: Api = new Hono();
      family[part]?.(api, services);
      app.route(`/api/v1/${family.name}`, api);
    }
  };
  app.onError((error, c) => {
    if (error instanceof Refusal) return c.json({ detail: error.detail }, error.status);
    console.error(error);
    return c.json({ message: 'Something went wrong on the server.' }, 500);
  });
  addFamilies('publicRoutes');
  app.use('/api/v1/*', async (c, next) => {
    const token = c.req.header('Authorization')?.replace(/^Bearer /, '') ?? '';
    const signedIn = signedInBy(services, token);
    if (!signedIn) throw new Refusal(401, 'Sign in first');
    c.set('signedIn', signedIn);
    await next();
  });
  addFamilies('routes');
  app.all('/api/*', () => {
    throw new Refusal(404, 'The small server does not answer this.');
  });
  return app;
}

/** Each family writes its sample records once, also into a file that is older than the family. */
function writeSampleData(services: Services, password: string): void {
  const { store } = services;
  const sampled = store.records<{ userId: string }>('sampled', 'server');
  store.together(() => {
    const userId =
      sampled.get('account')?.userId ??
      createUser(
        services,
        { username: 'demo', password },
        { role: 'admin', is_approved: true, status: 'active' },
      ).id;
    sampled.save('account', { userId });
    // Found before any writes: several files may share one family's name.
    const waiting = families.filter(({ name, sample }) => sample && !sampled.get(name));
    for (const { name, sample } of waiting) {
      sample?.(services, userId);
      sampled.save(name, { userId });
    }
  });
}
