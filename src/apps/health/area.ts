import type { App, AppEntry, ShellPieces } from '#/ui/app/app.ts';
import type { HealthLayoutProps } from './HealthLayout.tsx';
import { hasMedicineSheet } from './shared/medicineSheet.ts';

/** Everything that one folder adds to Health. Like an app's `index.ts`, it is part of the first script. */
export interface HealthArea extends Partial<Pick<App, 'entries' | 'routes' | 'widgets'>> {
  shell?: Pick<ShellPieces, 'services' | 'phoneSettings' | 'profileSection'>;
  MedicineSheet?: HealthLayoutProps['MedicineSheet'];
}

/**
 * An entry of Health. On a phone, Back leads to the parent page, and a medicine's sheet fills the page.
 */
export function healthEntry(entry: AppEntry): AppEntry {
  return {
    ...entry,
    headerTrail: { phoneBack: 'parent' },
    isFocused: (path, query) => hasMedicineSheet(query) || Boolean(entry.isFocused?.(path, query)),
  };
}
