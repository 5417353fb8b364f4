import { useHealthMutation } from '../client.ts';
import { CorrectableTime } from './CorrectableTime.tsx';
import { deleteRemedyUse, updateRemedyUse } from './client.ts';
import type { RemedyUse } from './records.ts';

/** When a remedy was used: in an episode, and among the doses when it is a medicine. */
export function RemedyUseTime({ symptomUuid, use }: { symptomUuid: string; use: RemedyUse }) {
  const changing = useHealthMutation(
    (change: { used_at: string } | 'remove') =>
      change === 'remove'
        ? deleteRemedyUse(symptomUuid, use.uuid)
        : updateRemedyUse(symptomUuid, use, change),
    {
      medicineWrite: true,
      failedAfterLeaving: (change) => ({
        message:
          change === 'remove' ? 'Could not remove the use.' : 'Could not save the time used.',
      }),
    },
  );
  return (
    <CorrectableTime
      at={use.used_at}
      name="use"
      fieldLabel="Time used"
      disabled={changing.isPending}
      error={changing.error}
      onMove={(used_at, close) => changing.mutate({ used_at }, { onSuccess: close })}
      onRemove={() => changing.mutate('remove')}
    />
  );
}
