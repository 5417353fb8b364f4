/*
 * Makes, adds and removes tag groups as plain values: the symptom passed in is left unchanged, and
 * a caller saves what is returned.
 */
import { randomId } from '#/platform/randomId.ts';
import type { TagGroup } from '../../records.ts';
import { needsPlace, type SymptomFields } from '../records.ts';

export const newTagGroup = (name = 'New group', icon = 'icon:target'): TagGroup => ({
  uuid: randomId(),
  name,
  icon,
  tags: [],
});

/** A symptom whose episodes have places gets a Where group: an existing one of that name, or a new one. */
export function withWhereGroup<Fields extends SymptomFields>(symptom: Fields): Fields {
  const { groups, place_group_uuid } = symptom;
  // The same object comes back if no place is needed or `place_group_uuid` already points to a
  // group of the symptom.
  if (!needsPlace(symptom) || groups.some(({ uuid }) => uuid === place_group_uuid)) return symptom;
  // Case is ignored, so a group named `WHERE` is taken over as it is, with its tags, and no second
  // one is added.
  const named = groups.find((group) => group.name.toLowerCase() === 'where');
  const where = named ?? newTagGroup('Where', 'icon:map-pin');
  return { ...symptom, groups: named ? groups : [...groups, where], place_group_uuid: where.uuid };
}

/**
 * Removing the place group also clears the reference to it, so that `place_group_uuid` does not
 * point to a missing group.
 */
export const withoutGroup = ({ groups, place_group_uuid }: SymptomFields, uuid: string) => ({
  groups: groups.filter((group) => group.uuid !== uuid),
  place_group_uuid: place_group_uuid === uuid ? null : place_group_uuid,
});
