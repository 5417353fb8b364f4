import { useState } from 'react';
import { isSame } from '#/api/isSame.ts';
import { randomId } from '#/platform/randomId.ts';
import type { JobPlace } from '../records.ts';

export type PlaceRow = JobPlace & { id: string };

/** The places as rows with ids, which the server doesn't give them. */
export function usePlaceRows(places: JobPlace[]): PlaceRow[] {
  const [rows, setRows] = useState(() => asRows(places, []));
  if (!isSame(asPlaces(rows), places)) setRows(asRows(places, rows));
  return rows;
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
