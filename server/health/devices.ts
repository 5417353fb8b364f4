import { randomUUID } from 'node:crypto';
import * as z from 'zod/mini';
import type { DeviceRegistration } from '#/api/phoneDevice.ts';
import { found } from '../family.ts';
import { digestOf, randomToken } from '../iam/secrets.ts';
import { readBody } from '../requests.ts';
import * as field from '../schemas.ts';
import type { Health, HealthRoutes } from './area.ts';

/** A phone service that reminds the user of doses, feelings or water. */
interface ReminderDevice {
  uuid: string;
  name: string;
  registration_id?: string | undefined;
  /** The key itself is only returned once, by the registration. */
  keyDigest: string;
}

const registration = z.object({
  name: field.name(120),
  registration_id: z.optional(field.name(120)),
});

export const deviceRoutes: HealthRoutes = (api, healthOf) => {
  api.post('/medicines/devices', async (c) => {
    const { name, registration_id } = await readBody(c, registration);
    const devices = stored(healthOf(c));
    // An installation that registers again has lost its old key, which must become invalid.
    for (const old of devices.list()) {
      if (registration_id && old.registration_id === registration_id) devices.remove(old.uuid);
    }
    const uuid = randomUUID();
    const key = randomToken();
    devices.save(uuid, { uuid, name, registration_id, keyDigest: digestOf(key) });
    return c.json({ data: { device: { uuid }, key } satisfies DeviceRegistration }, 201);
  });

  api.delete('/medicines/devices/:device', (c) => {
    const devices = stored(healthOf(c));
    devices.remove(found(devices.get(c.req.param('device')), 'Device').uuid);
    return c.body(null, 204);
  });
};

const stored = ({ store, userId }: Health) =>
  store.records<ReminderDevice>('health-devices', userId);
