import { randomUUID } from 'node:crypto';
import type { DeviceRegistration } from '#/api/phoneDevice.ts';
import { found, type Request, type Routes } from '../family.ts';
import { digestOf, randomToken } from '../iam/secrets.ts';
import { readBody, userOf } from '../requests.ts';
import { registration } from './bodies.ts';

/** A phone that reminds the user of appointments. */
interface Device {
  uuid: string;
  name: string;
  registration_id: string;
  /** The key itself is only returned once, by the registration. */
  keyDigest: string;
}

export const deviceRoutes: Routes = (api, { store }) => {
  const mine = (c: Request) => store.records<Device>('issue-devices', userOf(c));

  api.post('/devices', async (c) => {
    const phone = await readBody(c, registration);
    // An installation that registers again has lost its old key, which must become invalid.
    for (const old of mine(c).list()) {
      if (old.registration_id === phone.registration_id) mine(c).remove(old.uuid);
    }
    const uuid = randomUUID();
    const key = randomToken();
    mine(c).save(uuid, { uuid, ...phone, keyDigest: digestOf(key) });
    return c.json({ data: { device: { uuid }, key } satisfies DeviceRegistration }, 201);
  });

  api.delete('/devices/:device', (c) => {
    mine(c).remove(found(mine(c).get(c.req.param('device')), 'Device').uuid);
    return c.body(null, 204);
  });
};
