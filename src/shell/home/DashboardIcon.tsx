/*
 * Draws a dashboard's icon small, with the default icon as fallback.
 */
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { defaultDashboardIcon } from './dashboards.ts';

export function DashboardIcon({ icon }: { icon: string }) {
  return <AppIcon icon={icon} size="sm" fallback={defaultDashboardIcon} />;
}
