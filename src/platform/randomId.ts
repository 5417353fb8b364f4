/** A random id. Also works on a plain http address, where the browser has no `randomUUID`. */
export function randomId(): string {
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID();
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = ((bytes[6] ?? 0) & 0x0f) | 0x40;
  bytes[8] = ((bytes[8] ?? 0) & 0x3f) | 0x80;
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}

/** What is shown before the server has it has an id of its own until then: a negative one where ids are numbers. */
export const unsavedId = () => `new-${randomId()}`;
export const isUnsaved = (id: string | number) => /^(new-|-\d+$)/.test(String(id));
