/*
 * Connects the HTTP paths for medicines, doses, stock and reminder settings to the functions that
 * do the work. A handler that changes something checks the body or finds the record first, so a
 * refused request leaves the store as it was. Answers with content have it under `data`, and
 * deletions answer 204 without a body.
 */
import { randomUUID } from 'node:crypto';
import { found, Refusal } from '../../family.ts';
import { readBody } from '../../requests.ts';
import type { Health, HealthRoutes } from '../area.ts';
import { findDose, removeIntake } from '../intakes.ts';
import { dayOfPath } from '../refusals.ts';
import * as bodies from './bodies.ts';
import { medicineDay, recordDose } from './doses.ts';
import {
  editMedicine,
  listMedicines,
  medicineOf,
  medicineWithHistory,
  reminderSettingsOf,
  removeMedicine,
  saveReminderSettings,
} from './medicines.ts';
import { changeStock } from './stock.ts';
import { storedMedicines } from './stored.ts';

export const medicineRoutes: HealthRoutes = (api, healthOf) => {
  api.get('/medicines', (c) => c.json({ data: listMedicines(healthOf(c)) }));

  api.post('/medicines', async (c) => {
    // The stock isn't saved as a field of the medicine but becomes its first stock change.
    const { stock, ...fields } = await readBody(c, bodies.newMedicine);
    const health = healthOf(c);
    const uuid = randomUUID();
    const added = storedMedicines(health).save(uuid, { ...bodies.withSoundSchedule(fields), uuid });
    // A stock of 0 is a count as well, so the test is for undefined.
    if (stock !== undefined) {
      changeStock(health, added, { kind: 'correction', amount: stock, at: health.now });
    }
    return c.json({ data: medicineOf(health, added) }, 201);
  });

  // The fixed paths come before '/medicines/:medicine'. Routes match in the order in which they
  // are added, so 'settings' would otherwise be read as a uuid.
  api.get('/medicines/settings', (c) => c.json({ data: reminderSettingsOf(healthOf(c)) }));

  api.put('/medicines/settings', async (c) => {
    const settings = await readBody(c, bodies.settings);
    return c.json({ data: saveReminderSettings(healthOf(c), settings) });
  });

  api.get('/medicines/days/:day', (c) => c.json({ data: medicineDay(healthOf(c), dayOfPath(c)) }));

  // The medicine is named in the body, and an unknown one stops the request before anything is
  // recorded.
  api.put('/medicines/doses', async (c) => {
    const body = await readBody(c, bodies.dose);
    const health = healthOf(c);
    return c.json({ data: { dose: recordDose(health, named(health, body.medicine_uuid), body) } });
  });

  api.delete('/medicines/doses/:dose', (c) => {
    const health = healthOf(c);
    removeIntake(health, { dose: found(findDose(health, c.req.param('dose')), 'Dose') });
    return c.body(null, 204);
  });

  api.get('/medicines/:medicine', (c) => {
    const health = healthOf(c);
    return c.json({ data: medicineWithHistory(health, named(health, c.req.param('medicine'))) });
  });

  api.put('/medicines/:medicine', async (c) => {
    // The client may send back a whole medicine: the schema drops what it doesn't name, such as
    // `stock` and `days_left`, so an edit can't change the count.
    const fields = bodies.withSoundSchedule(await readBody(c, bodies.medicine));
    const health = healthOf(c);
    const edited = editMedicine(health, named(health, c.req.param('medicine')), fields);
    return c.json({ data: medicineOf(health, edited) });
  });

  api.delete('/medicines/:medicine', (c) => {
    const health = healthOf(c);
    removeMedicine(health, named(health, c.req.param('medicine')));
    return c.body(null, 204);
  });

  api.post('/medicines/:medicine/stock', async (c) => {
    const change = await readBody(c, bodies.stockChange);
    const health = healthOf(c);
    const medicine = named(health, c.req.param('medicine'));
    // This refuses 0 and null for a pack. A correction may have both: 0 is an empty stock, null
    // ends the counting.
    if (change.kind === 'pack' && !change.amount) throw new Refusal(422, 'invalid_amount');
    // The time of a change is the server's, not one from the body.
    const changed = changeStock(health, medicine, { ...change, at: health.now });
    return c.json({ data: medicineOf(health, changed) });
  });
};

/**
 * Turns an unknown uuid into a refusal, so the handlers can go on with a medicine.
 */
const named = (health: Health, uuid: string) =>
  found(storedMedicines(health).get(uuid), 'Medicine');
