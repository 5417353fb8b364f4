import { useKeyedRows } from '#/ui/page/keyedRows.ts';
import type { JobPlace } from '../records.ts';

export type PlaceRow = JobPlace & { id: string };

/** The places as rows with ids, which the server doesn't give them. */
export function usePlaceRows(places: JobPlace[]): PlaceRow[] {
  return useKeyedRows(places, ({ name }) => name).map(({ row, key }) => ({ ...row, id: key }));
}

export const placesEdit = (from: JobPlace[], to: JobPlace[]) => ({
  from: { places: from },
  to: { places: to },
});
