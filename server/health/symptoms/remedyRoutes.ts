/*
 * Exposes remedies, their schedules, the day plan and recorded uses of a symptom over HTTP.
 * Handlers resolve the symptom first, then look up remedies and uses within it, so an id from
 * another symptom isn't found. The rules about dates and due treatments live in the functions
 * called here. Routes that change a remedy answer with its outcomes freshly counted.
 */
import { found, Refusal, type Request } from '../../family.ts';
import { readBody } from '../../requests.ts';
import type { Health, HealthRoutes } from '../area.ts';
import { findEvent } from '../events.ts';
import { findUse, removeIntake, saveIntake } from '../intakes.ts';
import { checkRevision, dayOfPath, refuse } from '../refusals.ts';
import * as bodies from './bodies.ts';
import { comingReminders, markTreatment, planOfDay } from './plan.ts';
import {
  addUse,
  checkUseTime,
  keepAsMedicine,
  remediesOf,
  remedyFor,
  remedyNamed,
  type StoredRemedy,
  saveSchedule,
  usesOf,
  withOutcomes,
} from './remedies.ts';
import { type StoredSymptom, symptomOfPath } from './symptoms.ts';

export const remedyRoutes: HealthRoutes = (api, healthOf) => {
  const asked = (c: Request) => {
    const health = healthOf(c);
    return { health, symptom: symptomOfPath(health, c) };
  };
  // For routes that add something or change a schedule. Reading, marking, correcting and deleting
  // use the plain lookup, so they aren't stopped here for an archived symptom.
  const askedToAdd = (c: Request) => {
    const request = asked(c);
    if (request.symptom.archived) refuse('symptom_archived');
    return request;
  };

  api.get('/symptoms/:symptom/remedies', (c) => {
    const { health, symptom } = asked(c);
    // Read once and shared, since each remedy picks out its own uses.
    const uses = usesOf(health, symptom);
    return c.json({ data: remediesOf(health, symptom).map((one) => withOutcomes(one, uses)) });
  });

  api.post('/symptoms/:symptom/remedies', async (c) => {
    const { health, symptom } = askedToAdd(c);
    const remedy = remedyFor(health, symptom, await readBody(c, bodies.newRemedy));
    return c.json(answer(health, symptom, remedy), 201);
  });

  api.put('/symptoms/:symptom/remedies/:remedy/schedule', async (c) => {
    const { health, symptom } = askedToAdd(c);
    const { schedule } = await readBody(c, bodies.scheduleChange);
    const remedy = remedyNamed(health, symptom, c.req.param('remedy'));
    return c.json(answer(health, symptom, saveSchedule(health, symptom, remedy, schedule)));
  });

  api.post('/symptoms/:symptom/remedies/:remedy/medicine', async (c) => {
    const { health, symptom } = askedToAdd(c);
    const remedy = remedyNamed(health, symptom, c.req.param('remedy'));
    // Converting twice would add a second medicine for the same remedy. If the medicine was
    // deleted, the remedy reads as an action again and may be converted anew.
    if (remedy.medicine_uuid) throw new Refusal(409, 'This is a medicine already.');
    const kept = keepAsMedicine(health, remedy, await readBody(c, bodies.keptMedicine));
    return c.json(answer(health, symptom, kept), 201);
  });

  api.get('/symptoms/:symptom/plan/days/:day', (c) => {
    const { health, symptom } = asked(c);
    return c.json({ data: planOfDay(health, symptom, dayOfPath(c)) });
  });

  // The day and time in the path name one slot of the plan. Setting the same status again is
  // harmless: a completed slot stays as it is and an empty one stays empty.
  api.put('/symptoms/:symptom/remedies/:remedy/marks/:day/:time', async (c) => {
    const { health, symptom } = asked(c);
    const { status } = await readBody(c, bodies.mark);
    const remedy = remedyNamed(health, symptom, c.req.param('remedy'));
    markTreatment(health, symptom, remedy, {
      day: dayOfPath(c),
      time: c.req.param('time'),
      status,
    });
    return c.json({ data: { status } });
  });

  api.get('/symptoms/:symptom/flare-reminders', (c) => {
    const { health, symptom } = asked(c);
    return c.json({ data: comingReminders(health, symptom) });
  });

  api.get('/symptoms/:symptom/uses', (c) => {
    const { health, symptom } = asked(c);
    return c.json({ data: usesOf(health, symptom) });
  });

  api.post('/symptoms/:symptom/uses', async (c) => {
    const { health, symptom } = askedToAdd(c);
    // The same body is read with two schemas: the first tells which remedy was used, the second
    // when and for which flare. Without a time it counts as used now, and without an episode it
    // belongs to none.
    const choice = await readBody(c, bodies.usedRemedy);
    const { episode_uuid = null, used_at = health.now } = await readBody(c, bodies.newUse);
    // A known remedy is looked up by its uuid. A medicine or action is matched to an existing
    // remedy, or becomes a new one with its first use.
    const remedy =
      'remedy_uuid' in choice
        ? remedyNamed(health, symptom, choice.remedy_uuid)
        : remedyFor(health, symptom, choice);
    const episode = episodeOf(health, symptom, episode_uuid);
    return c.json({ data: addUse(health, remedy, used_at, episode) }, 201);
  });

  api.patch('/symptoms/:symptom/uses/:use', async (c) => {
    const { health, symptom } = asked(c);
    const { expected_revision, ...change } = await readBody(c, bodies.useChange);
    const use = recordedUse(health, symptom, c.req.param('use'));
    // Compared before any change, so an edit based on outdated data doesn't overwrite a newer one.
    checkRevision(use, expected_revision);
    // A new time must fit the episode the use already belongs to. A change that leaves the time
    // alone, such as an answer on whether it helped, skips this check.
    if (change.used_at) {
      checkUseTime(health, change.used_at, episodeOf(health, symptom, use.episode_uuid));
    }
    return c.json({ data: saveIntake(health, { use: { ...use, ...change } }) });
  });

  api.delete('/symptoms/:symptom/uses/:use', (c) => {
    const { health, symptom } = asked(c);
    removeIntake(health, { use: recordedUse(health, symptom, c.req.param('use')) });
    return c.body(null, 204);
  });
};

/**
 * Reads the uses after the change, so the counts include what the request just did.
 */
const answer = (health: Health, symptom: StoredSymptom, remedy: StoredRemedy) => ({
  data: withOutcomes(remedy, usesOf(health, symptom)),
});

/**
 * No uuid is valid and means a use outside any flare. A uuid that is given must name an episode of
 * this very symptom, or the request fails.
 */
function episodeOf(health: Health, symptom: StoredSymptom, uuid: string | null) {
  if (uuid === null) return null;
  const event = findEvent(health, uuid);
  const isOwn = event?.type === 'episode' && event.symptom_uuid === symptom.uuid;
  return found(isOwn ? event : undefined, 'Episode');
}

/**
 * The use is found among all intakes, so its symptom has to be compared here.
 */
function recordedUse(health: Health, symptom: StoredSymptom, uuid: string) {
  const use = findUse(health, uuid);
  return found(use?.symptom_uuid === symptom.uuid ? use : undefined, 'Use');
}
