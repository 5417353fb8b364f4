import { useState } from 'react';
import { randomId } from '#/platform/randomId.ts';
import { useChangePlaces } from '../client.ts';
import type { JobPlace, JobsProfile } from '../records.ts';

export type PlaceRow = JobPlace & { id: string };

/** The places as rows. An edit shows at once, and is applied in turn to the server's latest list. */
export function useSerialSave(profile: JobsProfile) {
  const { shown, changeAsync, ...write } = useChangePlaces(profile);
  const [rows, setRows] = useState(() => asRows(shown.places, []));
  if (JSON.stringify(asPlaces(rows)) !== JSON.stringify(asPlaces(shown.places))) {
    setRows(asRows(shown.places, rows));
  }
  const edit = (change: (rows: PlaceRow[]) => PlaceRow[]) =>
    changeAsync((now) => ({ ...now, places: asPlaces(change(asRows(now.places, rows))) }));
  return { rows, edit, write };
}

const asPlaces = (rows: JobPlace[]): JobPlace[] => rows.map(({ name, note }) => ({ name, note }));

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
