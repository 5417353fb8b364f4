import { lazyScreen, useIsHere } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import type { Dashboard } from './dashboards.ts';

export interface DashboardDialogProps {
  /** The dashboard to change; if omitted, a new one is created. */
  dashboard?: Dashboard;
  /** Opens directly with the question whether to delete it. */
  deleteOnly?: boolean;
  onClose: () => void;
}

const DashboardForm = lazyScreen(async () => (await import('./DashboardForm.tsx')).DashboardForm);

export const useCanOpenDashboardDialog = () => useIsHere(DashboardForm);

/** Creates, changes or deletes a dashboard. Open while it is mounted. */
export function DashboardDialog(props: DashboardDialogProps) {
  return (
    <OverPage onClose={props.onClose}>
      <DashboardForm {...props} />
    </OverPage>
  );
}
