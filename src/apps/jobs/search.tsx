/*
 * Feeds the app's search with the jobs part: one fixed action and the roles and companies found by
 * name. A company with roles is listed through them, and one without is listed itself, linking to
 * its own page.
 */
import { Briefcase, Building2 } from 'lucide-react';
import type { AppSearch, PaletteItem, SearchSource } from '#/ui/app/search.ts';
import { useFoundByName } from './client.ts';
import { companyPath, rolePath } from './paths.ts';

const icon = <Briefcase size={16} />;

const actions: PaletteItem[] = [
  { id: 'do:add-role', kind: 'action', label: 'Add a role', hint: 'Jobs', to: '/jobs', icon },
];

export const jobsSearch: AppSearch = { useActions: () => actions, useResults: useJobResults };

function useJobResults(query: string): SearchSource {
  const { data, isLoading, isLoadingError } = useFoundByName(query, 4);
  const items = (data?.companies ?? []).flatMap(({ company, roles }): PaletteItem[] =>
    roles.length > 0
      ? roles.map(({ uuid, title }) => ({
          id: `job:${uuid}`,
          kind: 'job',
          label: title,
          hint: `Jobs · ${company.name}`,
          to: rolePath(uuid),
          icon,
        }))
      : [
          {
            id: `company:${company.uuid}`,
            kind: 'job',
            label: company.name,
            hint: 'Jobs · Company',
            to: companyPath(company.uuid),
            icon: <Building2 size={16} />,
          },
        ],
  );
  // The items are cut again because one company can give several: two companies with three roles
  // each make 6, of which 4 are kept.
  return {
    id: 'jobs',
    label: 'Jobs',
    items: items.slice(0, 4),
    loading: isLoading,
    failed: isLoadingError,
  };
}
