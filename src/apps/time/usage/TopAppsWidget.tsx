import type { AppEntry } from '#/ui/app/app.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { useWidgetRows } from '#/ui/widgets/widgetContext.ts';
import { useThisWeekReport, useTimeCategories } from '../client.ts';
import { AppUsageList } from './AppUsageList.tsx';

export function TopAppsWidget({ app }: { app: AppEntry }) {
  const rows = useWidgetRows(5);
  const report = useThisWeekReport();
  const { read, index } = useTimeCategories();
  return (
    <WidgetCard
      app={app}
      loading={report.isPending || read.isPending}
      failed={report.isLoadingError || read.isLoadingError}
    >
      {report.data && (
        <AppUsageList apps={report.data.apps.slice(0, rows)} index={index} initialCount={rows} />
      )}
    </WidgetCard>
  );
}
