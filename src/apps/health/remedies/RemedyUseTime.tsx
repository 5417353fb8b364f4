import { useHealthMutation } from '../client.ts';
import { CorrectableTime } from './CorrectableTime.tsx';
import { correctRemedyUse, type UseCorrection } from './client.ts';
import type { RemedyUse } from './records.ts';

/** When a remedy was used, shown in an episode and, for a medicine, among its doses. */
export function RemedyUseTime({ symptomUuid, use }: { symptomUuid: string; use: RemedyUse }) {
  const changing = useHealthMutation(correctRemedyUse, {
    medicineWrite: true,
    failedAfterLeaving: ({ change }) => ({
      message: change ? 'Could not save the time used.' : 'Could not remove the use.',
    }),
  });
  const { uuid, revision } = use;
  const correct = (change: UseCorrection['change'], onSuccess?: () => void) =>
    changing.mutate({ symptom: symptomUuid, use: { uuid, revision }, change }, { onSuccess });
  return (
    <CorrectableTime
      at={use.used_at}
      name="use"
      fieldLabel="Time used"
      disabled={changing.isPending}
      write={changing}
      onMove={(used_at, close) => correct({ used_at }, close)}
      onRemove={() => correct(null)}
    />
  );
}
