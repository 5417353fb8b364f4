import { useState } from 'react';
import { randomId } from '#/platform/randomId.ts';
import { useProfileChanges } from '../client.ts';
import type { JobPlace, JobsProfile } from '../records.ts';

export type PlaceRow = JobPlace & { id: string };

/** The places as rows. A change of the list shows at once, and is sent in its turn. */
export function useSerialSave(profile: JobsProfile) {
  const { shown, mutate, ...write } = useProfileChanges(profile);
  const [rows, setRows] = useState(() => asRows(shown.places, []));
  if (JSON.stringify(asPlaces(rows)) !== JSON.stringify(shown.places)) {
    setRows(asRows(shown.places, rows));
  }
  return { rows, write, edit: (to: JobPlace[]) => mutate(placesEdit(rows, to)) };
}

export const placesEdit = (from: readonly JobPlace[], to: readonly JobPlace[]) => ({
  from: { places: asPlaces(from) },
  to: { places: asPlaces(to) },
});

const asPlaces = (rows: readonly JobPlace[]): JobPlace[] =>
  rows.map(({ name, note }) => ({ name, note }));

/** A place keeps the id of the row with its name. A renamed place takes the id of the row at its position. */
function asRows(places: JobPlace[], before: PlaceRow[]): PlaceRow[] {
  const free = new Set(before);
  const take = (row: PlaceRow | undefined) => (row && free.delete(row) ? row.id : undefined);
  const ids = places.map(({ name }) => take([...free].find((row) => row.name === name)));
  return places.map((place, index) => ({
    ...place,
    id: ids[index] ?? take(before[index]) ?? randomId(),
  }));
}
