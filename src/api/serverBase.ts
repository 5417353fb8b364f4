let apiBase = '';

/** Sets the server for all later requests; '' is the page's own origin. */
export function setApiBase(origin: string): void {
  apiBase = origin;
}

/** The full address of a path on the chosen server. */
export function apiUrl(path: string): string {
  return apiBase + path;
}
