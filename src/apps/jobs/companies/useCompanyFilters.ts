/*
 * Reads the shelf and the filters from the query string and returns two functions that change
 * them. There is no other copy of this state: a change navigates, and the new values come back
 * through `params`.
 */
import { useMemo } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import type { CompanyShelf } from '#/ui/app/reply.ts';
import { type Facet, isInterestLevel } from '../records.ts';

/** The companies page keeps all of its state in the address. */
export function useCompanyFilters() {
  const [params] = useSearchParams();
  const navigate = useNavigate();
  return useMemo(() => {
    const wished = params.get('shelf');
    // A missing or unknown shelf in the address falls back to 'undecided'.
    const shelf: CompanyShelf = isInterestLevel(wished) ? wished : 'undecided';
    const change = (edit: (query: URLSearchParams) => void, replace: boolean) => {
      // From the browser, since the router may be one letter behind the search box.
      const query = new URLSearchParams(window.location.search);
      edit(query);
      navigate({ search: query.toString() }, { replace });
    };
    return {
      shelf,
      filters: {
        q: params.get('q') ?? '',
        shelf: [shelf],
        sector: params.getAll('sector'),
        place: params.getAll('place'),
        work_mode: params.getAll('work_mode'),
      },
      chooseShelf: (chosen: CompanyShelf) =>
        change((query) => {
          query.set('shelf', chosen);
          // The sector filter goes with the old shelf, while place, work mode and search text
          // stay.
          query.delete('sector');
        }, true),
      toggleFacet: (facet: Facet, value: string, on: boolean) =>
        change((query) => {
          // Deleting the pair first keeps a value from appearing twice when it is switched on
          // again; other values of the facet remain.
          query.delete(facet, value);
          if (on) query.append(facet, value);
        }, false),
    };
  }, [params, navigate]);
}
