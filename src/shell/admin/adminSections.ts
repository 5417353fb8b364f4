/** The sections in order. `id` is the anchor, and the value of the query parameter `section`. */
export const adminSections = [
  { id: 'search-usage', label: 'Search usage' },
  { id: 'token-usage', label: 'Token usage' },
  { id: 'providers', label: 'Providers' },
  { id: 'storage', label: 'Storage' },
  { id: 'users', label: 'Account access' },
] as const;

export type AdminSectionId = (typeof adminSections)[number]['id'];
