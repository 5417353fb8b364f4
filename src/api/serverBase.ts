let apiBase = '';

/** Sets the server that all later requests go to; '' is the page's own origin. */
export function setApiBase(origin: string): void {
  apiBase = origin;
}

/** The address at which the chosen server serves a path. */
export function apiUrl(path: string): string {
  return apiBase + path;
}
