/*
 * Chooses the icon of a search result by trying one source after another, with a house as the last
 * resort.
 */
import { CookingPot, FileText, House, MessageSquare } from 'lucide-react';
import type { ComponentType } from 'react';
import { isUnderPath } from '#/ui/app/app.ts';
import type { PaletteItem } from '#/ui/app/search.ts';
import { LogoMark } from '#/ui/kit/LogoMark.tsx';
import { adminApp, useRegistry } from '../registry.ts';

/** The item's own icon, or else that of its kind or of the app that it opens. */
export function PaletteIcon({ item: { kind, to = '/', icon } }: { item: PaletteItem }) {
  const { appForPath, crumbIcons } = useRegistry();
  const ownIcon = icon ?? (to === '/medicine' && crumbIcons['health:medicine']);
  if (ownIcon) return ownIcon;
  // The kind goes before the app, so a page item shows FileText whichever app it opens. An item
  // without a target counts as /.
  const Icon = kindIcons[kind] ?? appForPath(to)?.icon ?? placeIcon(to);
  return <Icon size={16} aria-hidden="true" />;
}

/**
 * Kinds left out, such as jump and action, take the icon from their path.
 */
const kindIcons: Partial<Record<PaletteItem['kind'], ComponentType<{ size: number }>>> = {
  page: FileText,
  chat: MessageSquare,
  recipe: CookingPot,
  ask: LogoMark,
};

const placeIcon = (path: string) => (isUnderPath(path, adminApp.path) ? adminApp.icon : House);
