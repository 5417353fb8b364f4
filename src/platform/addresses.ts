/** Whether a path from outside (a shell, a notification, a stored text) stays inside the app. */
export function isInAppPath(path: string): boolean {
  return path.startsWith('/') && !path.startsWith('//') && !/[\\\r\n\t]/.test(path);
}

/** Whether an address from outside may be opened or rendered as a link. */
export function isOutsideLink(address: string): boolean {
  return (
    URL.canParse(address) && ['http:', 'https:', 'mailto:'].includes(new URL(address).protocol)
  );
}

/** The parsed http or https address; undefined for any other value. */
export function parseHttpUrl(text: unknown): URL | undefined {
  const url = typeof text === 'string' && URL.canParse(text) ? new URL(text) : undefined;
  return url?.protocol === 'http:' || url?.protocol === 'https:' ? url : undefined;
}
