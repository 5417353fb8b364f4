import type { CustomIcon } from '#/api/iamRecords.ts';
import { iconLabel, parseIconReference } from '#/ui/icons/iconReference.ts';
import { iconCatalogue } from './iconCatalogue.ts';

const catalogueLabels = new Map(iconCatalogue.map(({ ref, label }) => [ref, label]));

/** The name of an icon in the picker: the catalogue's label, or the name of an uploaded image. */
export function catalogueIconLabel(
  icon: string | null | undefined,
  customIcons: ReadonlyMap<string, CustomIcon>,
): string {
  if (!icon) return 'None';
  const reference = parseIconReference(icon);
  const uploaded = reference?.kind === 'custom' ? customIcons.get(reference.id) : undefined;
  return catalogueLabels.get(icon) ?? uploaded?.name ?? iconLabel(icon);
}
