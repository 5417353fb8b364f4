/*
 * Turns a symptom's map and the query into the current step and its breadcrumbs. Unknown keys
 * count as absent, and the last breadcrumb has no path because it is the step itself.
 */
import type { Breadcrumb } from '#/ui/frame/breadcrumbs.tsx';
import type { Symptom } from '../../records.ts';
import { symptomPath } from '../paths.ts';
import { findBodyPlace, placeAreas, wholePartPlaces } from './bodyPlaces.ts';

/** The wizard's current step, by its address. A map of a single place leaves nothing to choose. */
export function wizardStep(symptom: Pick<Symptom, 'uuid' | 'map'>, query: URLSearchParams) {
  const wholes = wholePartPlaces(symptom.map);
  const only = wholes.length === 1 ? wholes[0] : undefined;
  const isOnlyPlace = only !== undefined && placeAreas(only).length === 0;
  // With the map "face" the sole place is preset as the place, not as a part to divide. The map
  // "hand" yields two wholes, left and right, so nothing is preset.
  const part = findBodyPlace(query.get('part')) ?? (isOnlyPlace ? undefined : only);
  const place = findBodyPlace(query.get('place')) ?? (isOnlyPlace ? only : undefined);
  const showsForm = !symptom.map || query.has('elsewhere');

  const path = `${symptomPath(symptom)}/new`;
  const partQuestion = part && `Where on the ${part.part}?`;
  const steps: Breadcrumb[] = [];
  if ((part || place || showsForm) && symptom.map && !only) {
    steps.push({ label: 'Where is it?', path });
  }
  // Choosing the whole hand skips this breadcrumb, since it has no area.
  if (partQuestion && place?.area && place.partName === part.partName) {
    steps.push({ label: partQuestion, path: `${path}?part=${part.key}` });
  }
  const question = showsForm ? 'Somewhere else' : (partQuestion ?? 'Where is it?');
  steps.push({ label: place?.name ?? question });
  return { part, place, showsForm, isOnlyPlace, steps };
}
