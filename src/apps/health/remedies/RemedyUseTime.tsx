import { healthQueryKeys } from '../client.ts';
import { CorrectableTime } from './CorrectableTime.tsx';
import { useCorrectUse } from './client.ts';
import type { RemedyUse } from './records.ts';

/** When a remedy was used, shown in an episode and, for a medicine, among its doses. */
export function RemedyUseTime({ symptomUuid, use }: { symptomUuid: string; use: RemedyUse }) {
  const changing = useCorrectUse(symptomUuid, use, {
    mutationKey: healthQueryKeys.medicineSave,
    ifFailed: (change) => (change ? 'Could not save the time used.' : 'Could not remove the use.'),
  });
  return (
    <CorrectableTime
      at={use.used_at}
      name="use"
      fieldLabel="Time used"
      saving={changing}
      onMove={(used_at, close) => changing.mutate({ used_at }, close)}
      onRemove={(close) => changing.mutate(null, close)}
    />
  );
}
