import type { Breadcrumb } from '#/ui/frame/breadcrumbs.tsx';

export const medicineCrumb: Breadcrumb = { label: 'Medicine', icon: 'health:medicine' };

/** The breadcrumbs of a page below the list of medicines. */
export const trailTo = (label: string): Breadcrumb[] => [
  { ...medicineCrumb, path: '/medicine' },
  { label },
];

export const medicinePagePath = (uuid: string) => `/medicine/${encodeURIComponent(uuid)}`;
