import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import type { Dashboard } from './dashboards.ts';

export interface DashboardDialogProps {
  /** The dashboard to change; without one a new dashboard is made. */
  dashboard?: Dashboard;
  /** Asks at once whether to delete it. */
  deleteOnly?: boolean;
  onClose: () => void;
}

const DashboardForm = lazyScreen(async () => (await import('./DashboardForm.tsx')).DashboardForm);

/** Makes, changes or deletes a dashboard. It is open as long as it is drawn. */
export function DashboardDialog(props: DashboardDialogProps) {
  return (
    <OverPage onClose={props.onClose}>
      <DashboardForm {...props} />
    </OverPage>
  );
}
