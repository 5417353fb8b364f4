import type { NoteContent } from '../records.ts';

/** A short text by which a page's text is recognised, however long it is: 64 bits of it. */
export function fingerprint({ title, body }: NoteContent): string {
  let [one, other] = [0x811c9dc5, 0x9e3779b9];
  const text = `${title}\n${body}`;
  for (let at = 0; at < text.length; at += 1) {
    const sign = text.charCodeAt(at);
    one = Math.imul(one ^ sign, 0x01000193);
    other = Math.imul(other ^ sign ^ (one >>> 15), 0x85ebca6b);
  }
  return [one, other].map((part) => (part >>> 0).toString(36)).join(' ');
}
