/*
 * Checks the table of body places against the pictures, then the names and mirroring derived from
 * it, and last the breadcrumbs that wizardStep builds from a map and a query.
 */
import { expect, test } from 'vitest';
import { pictures } from '../pictures/pictures.ts';
import { bodyPlaces, findBodyPlace } from './bodyPlaces.ts';
import { wizardStep } from './wizardStep.ts';

test('every place has a picture, and every picture belongs to a place', () => {
  // Eight single parts, 2 arms, 10 hand places, 10 leg places and 12 foot places make 42. A
  // duplicate key would shrink the set.
  expect(new Set(bodyPlaces.map((place) => place.key)).size).toBe(42);
  expect(new Set(bodyPlaces.map((place) => place.picture))).toEqual(new Set(Object.keys(pictures)));
  expect(Object.values(pictures).join()).not.toMatch(/NaN|undefined/);
});

// Areas of the hand are drawn as a right hand, but the whole hand and the areas of the foot as
// left ones, so the mirrored side differs.
test.each([
  ['face', 'Face', false],
  ['hand-left', 'Left hand', false],
  ['hand-back-left', 'Left back of hand', true],
  ['palm-right', 'Right palm', false],
  ['heel-right', 'Right heel', true],
])('%s is "%s", mirrored: %s', (key, name, mirror) => {
  expect(findBodyPlace(key)).toMatchObject({ name, mirror });
});

// An unknown key such as garden is ignored and leaves the first question.
test.each([
  ['body', 'part=garden', ['Where is it?']],
  ['body', 'elsewhere=1', ['Where is it?', 'Somewhere else']],
  ['hand', 'part=hand-left', ['Where is it?', 'Where on the hand?']],
  ['hand', 'part=hand-left&place=palm-left', ['Where is it?', 'Where on the hand?', 'Left palm']],
  ['hand', 'part=hand-left&place=hand-left', ['Where is it?', 'Left hand']],
  ['face', '', ['Face']],
  [null, '', ['Somewhere else']],
])('with the map %s, ?%s leads to the step %o', (map, query, labels) => {
  const { steps } = wizardStep({ uuid: 'rash', map }, new URLSearchParams(query));
  expect(steps.map((step) => step.label)).toEqual(labels);
});
