/*
 * Builds the addresses of a symptom's pages and the breadcrumbs that lead to them. The longer
 * paths extend `symptomPath`, so the place of a symptom in the address is set once.
 */
import type { Breadcrumb } from '#/ui/frame/breadcrumbs.tsx';
import type { Symptom } from '../records.ts';

type Named = { uuid: string };

export const symptomPath = ({ uuid }: Named) => `/symptoms/${encodeURIComponent(uuid)}`;

export const episodePath = (symptom: Named, { uuid }: Named) =>
  `${symptomPath(symptom)}/episodes/${encodeURIComponent(uuid)}`;

export const historyPath = (symptom: Named) => `${symptomPath(symptom)}/history`;

export const setupPath = (symptom: Named) => `${symptomPath(symptom)}/setup`;

/** The first breadcrumbs of every page of a symptom, even before the symptom has loaded. */
export function trailTo(uuid: string, symptom: Symptom | undefined): [Breadcrumb, Breadcrumb] {
  // An empty icon is replaced as well as a missing one, whereas an empty name is kept.
  return [
    { label: 'Symptoms', path: '/symptoms' },
    {
      label: symptom?.name ?? 'Symptom',
      path: symptomPath({ uuid }),
      icon: symptom?.icon || 'icon:activity',
    },
  ];
}
