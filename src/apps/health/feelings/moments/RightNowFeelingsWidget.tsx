/*
 * Puts the feeling buttons in a widget card, with a link to the Feelings page.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import { useFeelingsSetup } from '../client.ts';
import { feelingsPath } from '../paths.ts';
import { RightNowFeelings } from './RightNowFeelings.tsx';

export function RightNowFeelingsWidget({ app }: { app: AppEntry }) {
  // `isLoadingError` means that the first load failed. If a later refresh fails, the data is still
  // there and the buttons stay usable.
  const { data, isPending, isLoadingError } = useFeelingsSetup();
  return (
    <WidgetCard
      app={app}
      loading={isPending}
      failed={isLoadingError}
      actions={<WidgetLink to={feelingsPath}>Feelings</WidgetLink>}
    >
      {data && <RightNowFeelings feelings={data.feelings} heading={false} />}
    </WidgetCard>
  );
}
