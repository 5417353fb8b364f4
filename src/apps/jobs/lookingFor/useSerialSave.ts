import { useLayoutEffect, useRef, useState } from 'react';
import { randomId } from '#/platform/randomId.ts';
import type { JobPlace } from '../records.ts';

export type PlaceRow = JobPlace & { id: string };

/**
 * The places as rows. An edit is drawn at once and sent after those before it; when all have ended,
 * the server's list holds again.
 */
export function useSerialSave(places: JobPlace[], save: (places: JobPlace[]) => Promise<unknown>) {
  const [local, setLocal] = useState(() => ({ rows: asRows(places, []), unsaved: 0 }));
  if (
    local.unsaved === 0 &&
    JSON.stringify(asPlaces(local.rows)) !== JSON.stringify(asPlaces(places))
  ) {
    setLocal({ rows: asRows(places, local.rows), unsaved: 0 });
  }
  // An edit may follow another before the screen is drawn, or after it has gone.
  const latest = useRef(local.rows);
  useLayoutEffect(() => {
    latest.current = local.rows;
  }, [local.rows]);
  const lastSave = useRef<Promise<unknown>>(Promise.resolve());

  const edit = (change: (rows: PlaceRow[]) => PlaceRow[]) => {
    const rows = change(latest.current);
    latest.current = rows;
    setLocal(({ unsaved }) => ({ rows, unsaved: unsaved + 1 }));
    const saved = lastSave.current.then(() => save(asPlaces(rows)));
    const ended = () => setLocal((last) => ({ ...last, unsaved: last.unsaved - 1 }));
    lastSave.current = saved.then(ended, ended);
    return saved;
  };
  return { rows: local.rows, edit };
}

const asPlaces = (rows: JobPlace[]): JobPlace[] => rows.map(({ name, note }) => ({ name, note }));

/** A place keeps the row that had its name; one that is named anew, the row that stood there. */
function asRows(places: JobPlace[], before: PlaceRow[]): PlaceRow[] {
  const free = new Set(before);
  const take = (row: PlaceRow | undefined) => (row && free.delete(row) ? row.id : undefined);
  const ids = places.map(({ name }) => take([...free].find((row) => row.name === name)));
  return places.map((place, index) => ({
    ...place,
    id: ids[index] ?? take(before[index]) ?? randomId(),
  }));
}
