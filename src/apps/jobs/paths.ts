export const rolePath = (uuid: string) => `/jobs/roles/${encodeURIComponent(uuid)}`;
export const companyPath = (uuid: string) => `/jobs/companies/${encodeURIComponent(uuid)}`;

/** One shelf of the companies page, or one sector of a shelf. */
export const shelfPath = (shelf: string, sector?: string | null) =>
  `/jobs/companies?shelf=${shelf}${sector ? `&sector=${encodeURIComponent(sector)}` : ''}`;
