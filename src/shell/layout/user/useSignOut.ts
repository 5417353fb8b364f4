import { useNavigate } from 'react-router';
import { endMedicineAlarms } from '#/api/medicineAlarms.ts';
import { clearTokens } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { forgetAllRecordedAudio } from '#/ui/voice/recordingStore.ts';

/** Returns a function that signs the user out on this device. Clearing the tokens also clears their data. */
export function useSignOut(): () => Promise<void> {
  const platform = usePlatform();
  const navigate = useNavigate();
  return async () => {
    await endMedicineAlarms(platform);
    void forgetAllRecordedAudio();
    clearTokens();
    navigate('/login');
  };
}
