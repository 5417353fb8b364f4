/** The parsed form of a record's icon. */
export type IconReference =
  { kind: 'icon'; name: string } | { kind: 'emoji'; code: string } | { kind: 'custom'; id: string };

export const iconNamePattern = /^[a-z0-9]+(?:-[a-z0-9]+)*$/;
const emojiCodePattern = /^[0-9a-f]{2,6}(?:-[0-9a-f]{2,6})*$/;
const customIdPattern = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/;

/** Old names that stored records may still have. */
export const iconNameAliases: ReadonlyMap<string, string> = new Map([
  ['check-square', 'square-check'],
  ['edit-2', 'pencil'],
  ['edit-3', 'pen-line'],
  ['home-2', 'house'],
]);

/** Parses a record's icon, including old, mixed-case and unprefixed names; null if it is invalid. */
export function parseIconReference(text: string | null | undefined): IconReference | null {
  const [, prefix, rest = ''] = /^(?:(icon|emoji|custom):)?(.*)$/s.exec(clean(text)) ?? [];
  if (prefix === 'emoji') return emojiCodePattern.test(rest) ? { kind: 'emoji', code: rest } : null;
  if (prefix === 'custom') return customIdPattern.test(rest) ? { kind: 'custom', id: rest } : null;
  const name = iconNameAliases.get(rest) ?? rest;
  return iconNamePattern.test(name) ? { kind: 'icon', name } : null;
}

/** The form used to store and compare icons: "icon:folder", "emoji:1f60a", "custom:<id>". */
export function normalizeIconReference(text: string | null | undefined): string | null {
  const reference = parseIconReference(text);
  if (!reference) return null;
  if (reference.kind === 'emoji') return `emoji:${reference.code}`;
  if (reference.kind === 'custom') return `custom:${reference.id}`;
  return `icon:${reference.name}`;
}

export function iconLabel(text: string | null | undefined): string {
  const reference = parseIconReference(text);
  if (!reference) return 'Icon';
  if (reference.kind === 'emoji') return `Emoji ${reference.code}`;
  if (reference.kind === 'custom') return 'Custom icon';
  return reference.name
    .split('-')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ');
}

const clean = (text: string | null | undefined) => (text ?? '').trim().toLowerCase();
