/*
 * Lets users list, create, replace and delete their own projects, with the owner taken from the
 * request and the work left to the project functions.
 */
import * as z from 'zod/mini';
import type { Request, Routes } from '../../family.ts';
import { readBody, userOf } from '../../requests.ts';
import * as field from '../../schemas.ts';
import { deleteProject, projectOf, projectsOf, saveProject } from './projects.ts';

export const projectRoutes: Routes = (api, services) => {
  const { store } = services;
  // Looks the project up first, so an unknown id gives a 404 before anything is saved or removed.
  const idIn = (c: Request) => projectOf(store, userOf(c), c.req.param('id') ?? '').id;

  api.get('/', (c) => c.json({ data: projectsOf(store, userOf(c)).list() }));
  api.post('/', async (c) =>
    c.json({ data: saveProject(services, userOf(c), await readBody(c, projectBody)) }, 201),
  );
  // Arguments are evaluated from left to right, so an invalid body is refused before the id is
  // looked up.
  api.put('/:id', async (c) =>
    c.json({ data: saveProject(services, userOf(c), await readBody(c, projectBody), idIn(c)) }),
  );
  api.delete('/:id', (c) => {
    deleteProject(store, userOf(c), idIn(c));
    return c.body(null, 204);
  });
};

const projectBody = z.object({
  name: field.name(120),
  icon: field.name(200),
  color: field.name(20),
  description: field.text(2000),
  instructions: field.text(12_000),
});
