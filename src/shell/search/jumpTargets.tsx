/*
 * Builds the palette items that lead to a page, afresh from the arguments at each call. The items
 * carry an address and no code to run, so opening one is plain navigation. The admin app joins the
 * registry's apps before the visibility check, so the role decides about it as about the others.
 */
import { type AppEntry, isAppVisible, type Place, sectionHref } from '#/ui/app/app.ts';
import type { PaletteItem } from '#/ui/app/search.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { adminApp } from '../registry.ts';

/** Every page that can be jumped to: Home, the dashboards, and the apps with their sections. */
export function jumpTargets(
  appRegistry: readonly AppEntry[],
  role: string | undefined,
  location: Place,
  dashboards: readonly { id: string; name: string; icon: string }[],
): PaletteItem[] {
  // The order counts, as the palette keeps only the first four matches. Section ids include the
  // app's id, so that equal section ids in two apps do not clash.
  return [
    { id: 'jump:home', kind: 'jump', label: 'Home', to: '/' },
    ...dashboards.map(
      ({ id, name, icon }): PaletteItem => ({
        id: `jump:dashboard:${id}`,
        kind: 'jump',
        label: name,
        to: `/dashboards/${id}`,
        icon: <AppIcon icon={icon} size="sm" />,
      }),
    ),
    ...[...appRegistry, adminApp]
      .filter((app) => isAppVisible(app, role))
      .flatMap((app): PaletteItem[] => [
        { id: `jump:${app.id}`, kind: 'jump', label: app.label, to: app.path },
        ...[...(app.sections ?? []), ...(app.jumps ?? [])].map(
          (place): PaletteItem => ({
            id: `jump:${app.id}/${place.id}`,
            kind: 'jump',
            label: place.label,
            hint: app.label,
            to: sectionHref(place, location),
          }),
        ),
      ]),
  ];
}
