/*
 * Lets a client list, create and change symptoms and read their episodes and history. Most answers
 * contain the symptom together with its open episodes, so a screen can show both from one
 * response. Saving goes through one function for new and existing symptoms, and passing a uuid is
 * what ties the save to an existing one.
 */
import { dayIn } from '../../days.ts';
import { readBody, readQuery } from '../../requests.ts';
import type { Health, HealthRoutes } from '../area.ts';
import { spanQuery } from '../dayRoutes.ts';
import * as bodies from './bodies.ts';
import { allEpisodes, episodesOfDays } from './episodes.ts';
import { historyOf } from './history.ts';
import {
  type StoredSymptom,
  saveSymptom,
  storedSymptoms,
  symptomOfPath,
  withOpenEpisodes,
} from './symptoms.ts';

export const symptomRoutes: HealthRoutes = (api, healthOf) => {
  api.get('/symptoms', (c) => {
    const health = healthOf(c);
    // Loaded once for the whole list instead of once per symptom.
    const episodes = allEpisodes(health);
    return c.json({ data: storedSymptoms(health).map((one) => withOpenEpisodes(one, episodes)) });
  });

  api.post('/symptoms', async (c) => {
    const health = healthOf(c);
    return c.json(answer(health, saveSymptom(health, await readBody(c, bodies.symptom))), 201);
  });

  api.get('/symptoms/:symptom', (c) => {
    const health = healthOf(c);
    return c.json(answer(health, symptomOfPath(health, c)));
  });

  api.put('/symptoms/:symptom', async (c) => {
    const health = healthOf(c);
    // The uuid comes from the symptom in the path, not from the body.
    const { uuid } = symptomOfPath(health, c);
    return c.json(answer(health, saveSymptom(health, await readBody(c, bodies.symptom), uuid)));
  });

  api.get('/symptoms/:symptom/episodes', (c) => {
    const health = healthOf(c);
    const { from, to } = readQuery(c, spanQuery);
    // The local day depends on the user's time zone: a flare that starts at 23:30 UTC already
    // belongs to the next day two hours further east.
    const episodes = episodesOfDays(health, symptomOfPath(health, c).uuid, from, to).map(
      (episode) => ({ ...episode, local_date: dayIn(episode.started_at, health.zone) }),
    );
    return c.json({ data: { episodes } });
  });

  api.get('/symptoms/:symptom/history', (c) => {
    const health = healthOf(c);
    const span = readQuery(c, bodies.historyQuery);
    return c.json({ data: historyOf(health, symptomOfPath(health, c), span) });
  });

  api.put('/symptoms/:symptom/history-range', async (c) => {
    const health = healthOf(c);
    // The body holds just the chosen range, so it is laid over the stored symptom to keep the
    // other settings.
    const symptom = { ...symptomOfPath(health, c), ...(await readBody(c, bodies.rangeChoice)) };
    return c.json(answer(health, saveSymptom(health, symptom, symptom.uuid)));
  });
};

const answer = (health: Health, symptom: StoredSymptom) => ({
  data: withOpenEpisodes(symptom, allEpisodes(health, symptom.uuid)),
});
