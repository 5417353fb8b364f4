/*
 * Shows one button whose label and effect follow the fix named by the latest check. Every fix runs
 * at once through the shared setup action, except 'log-out', which first opens a dialog.
 */
import { useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { recorderFixLabels } from './checkWords.ts';
import { LogOutToRecordDialog } from './LogOutToRecordDialog.tsx';
import type { RecorderSetupState } from './useRecorderSetup.ts';

/** A button for the fix that the check suggests. Logging out requires confirmation. */
export function FixButton({
  setup: { check, action },
  size = 'md',
}: {
  setup: RecorderSetupState;
  size?: 'sm' | 'md';
}) {
  const [asking, setAsking] = useState(false);
  const fix = check.data?.action;
  // Also covers a check that has not loaded yet.
  if (!fix) return null;
  return (
    <>
      <Button
        key={fix}
        size={size}
        busy={action}
        onClick={() => (fix === 'log-out' ? setAsking(true) : action.mutate(fix))}
      >
        {recorderFixLabels[fix]}
      </Button>
      {asking && <LogOutToRecordDialog onClose={() => setAsking(false)} />}
    </>
  );
}
