/*
 * Installs, repairs and removes a recorder, keeping its device key on the server in step. The hook
 * joins the polled check, a suggested device name, live progress by link and one action that
 * branches on the requested fix. Recording first creates a device key and then installs with it,
 * while turning on or reinstalling reuses the device id from the check.
 */
import { useEffect, useState } from 'react';
import { useWork } from '#/api/useSave.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type {
  RecorderAction,
  RecorderProgress,
  RecorderSetup,
  TimeRecorder,
} from '#/platform/timeRecorder.ts';
import { addDevice, revokeDevice, timeKey } from '../client.ts';
import { recorderCheckKey, useRecorderCheck } from './useRecorderCheck.ts';

const setupStep = { changes: [recorderCheckKey, timeKey] };

export type RecorderSetupState = ReturnType<typeof useRecorderSetup>;

/** Sets up and repairs a recorder. */
export function useRecorderSetup(recorder: TimeRecorder, eager = true) {
  const { server } = usePlatform();
  const check = useRecorderCheck(eager);
  const [hostName, setHostName] = useState('');
  const [typed, setName] = useState<string>();
  // `typed` stays undefined until the user edits the field. An emptied field is an empty string,
  // which `??` keeps, so the host name does not jump back in.
  const name = typed ?? hostName;
  const [progress, setProgress] = useState<Record<string, RecorderProgress>>({});

  useEffect(() => {
    // Keeps a late answer from setting the name after unmounting or a change of recorder.
    let wanted = true;
    recorder.hostName().then(
      (host) => wanted && setHostName(host.slice(0, 60)),
      // Without a host name, the field starts empty.
      () => {},
    );
    return () => {
      wanted = false;
    };
  }, [recorder]);
  useEffect(
    () => recorder.onProgress((link) => setProgress((last) => ({ ...last, [link.id]: link }))),
    [recorder],
  );

  const action = useWork(async (asked: RecorderAction) => {
    // Clears the progress of the previous attempt, which would otherwise mix with the new reports.
    setProgress({});
    // These steps, logging out and retrying come before the server test, so they work without a
    // chosen server.
    if (asked === 'usage-access' || asked === 'battery' || asked === 'skip-battery')
      return recorder.act?.(asked);
    if (asked === 'log-out') return recorder.logOut();
    if (asked === 'retry') return recorder.retry();
    const serverUrl = server.current();
    if (!serverUrl) throw new Error('Choose an Ostrel server before recording this device.');
    const { state, deviceId } = check.data?.status ?? {};
    // What remains here is `enable` and `reinstall`. They send no device key, and do nothing if
    // the check knows no device id.
    if (asked !== 'record')
      return deviceId ? install(recorder, { serverUrl, deviceId }) : undefined;
    // Set by hand, because the key is created before the recorder is called and can report
    // anything.
    setProgress({
      device: { id: 'device', status: 'running', line: 'Creating a device key on the server…' },
    });
    // A device that was already set up keeps its name from the check; the name field counts for a
    // new one or if the check has no name.
    return record(
      recorder,
      serverUrl,
      (state !== 'not-installed' && check.data?.deviceName) || name.trim(),
    );
  }, setupStep);

  return { name, setName, check, action, progress };
}

/** The device's id must be passed, since the check no longer provides it once the recorder is removed. */
export const useStopRecording = (recorder: TimeRecorder, deviceId: string) =>
  useWork(async () => {
    // The recorder goes first: if removing it fails, the key is not revoked and the recorder can
    // go on using it.
    await recorder.remove();
    await revokeDevice(deviceId);
  }, setupStep);

/** If it fails, neither the recorder nor a valid key remains. */
async function record(recorder: TimeRecorder, serverUrl: string, name: string): Promise<void> {
  const { device, key } = await addDevice({ name, kind: recorder.kind });
  try {
    await install(recorder, { serverUrl, deviceId: device.id, deviceKey: key });
  } catch (failure) {
    // An error while removing is swallowed so that the key is still revoked and the caller sees
    // the original failure.
    await recorder.remove().catch(() => {});
    await revokeDevice(device.id);
    throw failure;
  }
}

async function install(recorder: TimeRecorder, setup: RecorderSetup): Promise<void> {
  const { state, reason } = await recorder.install(setup);
  // `install` can resolve with `unsupported` instead of rejecting. Throwing here makes `record`
  // undo the new device.
  if (state === 'unsupported') throw new Error(reason || 'Can’t record here');
}
