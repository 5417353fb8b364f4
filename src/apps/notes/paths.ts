export const notePath = (id: string) => `/notes/documents/${encodeURIComponent(id)}`;

/** The id of the page that a path of this app shows. */
export function noteIdInPath(path: string): string | undefined {
  const id = /^\/notes\/documents\/([^/]+)\/?$/.exec(path)?.[1];
  try {
    return id && decodeURIComponent(id);
  } catch {
    return id;
  }
}
