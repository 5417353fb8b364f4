import { Notice } from '#/ui/kit/Notice.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { useTreatmentPlan } from '../../remedies/client.ts';
import { TreatmentItems } from '../../remedies/TreatmentItems.tsx';

export interface TodaysTreatmentsProps {
  symptomUuid: string;
  day: string;
  /** Only those that are for this episode. */
  episodeUuid?: string;
}

export function TodaysTreatments({ symptomUuid, day, episodeUuid }: TodaysTreatmentsProps) {
  const plan = useTreatmentPlan(symptomUuid, day);
  const items = (plan.data ?? []).filter(
    (item) => !episodeUuid || item.episode_uuids.includes(episodeUuid),
  );
  return (
    <>
      {plan.isError && <Notice tone="error">Could not load treatments.</Notice>}
      {items.length > 0 && (
        <Panel name="Today's treatments" framed={false}>
          <TreatmentItems items={items} />
        </Panel>
      )}
    </>
  );
}
