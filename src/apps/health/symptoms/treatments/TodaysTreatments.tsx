/*
 * Reads a symptom's treatment plan for one day and shows its items in a panel, or nothing at all
 * while loading or when no item is left.
 */
import { Loaded } from '#/ui/page/Loaded.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { useTreatmentPlan } from '../../remedies/client.ts';
import { TreatmentItems } from '../../remedies/TreatmentItems.tsx';

export interface TodaysTreatmentsProps {
  symptomUuid: string;
  day: string;
  /** Only the treatments for this episode. */
  episodeUuid?: string;
}

export function TodaysTreatments({ symptomUuid, day, episodeUuid }: TodaysTreatmentsProps) {
  const plan = useTreatmentPlan(symptomUuid, day);
  return (
    <Loaded read={plan} loading={null} failed="Could not load treatments.">
      {(all) => {
        // Without an episode the whole plan stays. With one, an item stays if that episode is
        // among its `episode_uuids`, so an item shared by two episodes shows for both.
        const items = all.filter(
          (item) => !episodeUuid || item.episode_uuids.includes(episodeUuid),
        );
        return (
          items.length > 0 && (
            <Panel name="Today's treatments" framed={false}>
              <TreatmentItems items={items} />
            </Panel>
          )
        );
      }}
    </Loaded>
  );
}
