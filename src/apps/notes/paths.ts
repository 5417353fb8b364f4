import type { Location } from 'react-router';

export const notePath = (id: string) => `/notes/documents/${encodeURIComponent(id)}`;

/** What identifies an open screen: a new page keeps its screen, and what is typed there, when it gets its id. */
export const screenOf = ({ pathname, state }: Location): string =>
  typeof state?.begunAs === 'string' ? notePath(state.begunAs) : pathname;

/** The id of the page that a path of this app shows. */
export function noteIdInPath(path: string): string | undefined {
  const id = /^\/notes\/documents\/([^/]+)\/?$/.exec(path)?.[1];
  try {
    return id && decodeURIComponent(id);
  } catch {
    return id;
  }
}
