/*
 * Polls the recorder's check through React Query and judges from its state and title whether the
 * user should be warned. Callers share one cached result for each server and kind of recorder.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { RecorderCheck } from '#/platform/timeRecorder.ts';
import { backgroundRepeats } from '../backgroundRepeats.ts';

/**
 * The start of each check's query key, so invalidating by it reaches the checks of all servers and
 * recorder kinds.
 */
export const recorderCheckKey = ['time-recorder-check'];

/** Polls this device's recorder. With `eager`, it polls more often until recording works. */
export function useRecorderCheck(eager = false) {
  const { timeRecorder: recorder, server } = usePlatform();
  const check = useQuery({
    queryKey: [...recorderCheckKey, server.current(), recorder?.kind],
    queryFn: () => recorder?.check() ?? Promise.reject(new Error('Recording is unavailable.')),
    enabled: recorder !== null,
    staleTime: 10_000,
    // Until the first result arrives, the state counts as not recording, so an eager caller starts
    // at 15 seconds.
    refetchInterval: ({ state }) =>
      eager && state.data?.status.state !== 'recording' ? 15_000 : 30_000,
    ...backgroundRepeats,
  });
  const { refetch } = check;
  // Also checks when the app resumes. `cancelRefetch: false` lets a check already under way finish
  // instead of starting it over.
  useEffect(
    () => recorder?.onResume?.(() => void refetch({ cancelRefetch: false })),
    [recorder, refetch],
  );
  return check;
}

/**
 * False while no check has arrived, so nothing warns during loading.
 */
export function useRecordingAttention(): boolean {
  const { data } = useRecorderCheck();
  return data !== undefined && needsRecordingAttention(data);
}

/**
 * The two early states are not calm, so without the first test they would warn about a device that
 * was never set up. A calm state still warns if the title names an open step, as `battery-setup`
 * may.
 */
export function needsRecordingAttention({
  status: { state },
  title,
}: Pick<RecorderCheck, 'status' | 'title'>): boolean {
  if (state === 'not-installed' || state === 'unsupported') return false;
  return isOneStepLeft(title) || !isCalm(state);
}

export const isOneStepLeft = (title: string) =>
  title === 'Allow usage access' || title.startsWith('One step left');

/** Whether a state needs no warning. */
export const isCalm = (state: string) =>
  ['recording', 'starting', 'importing', 'battery-setup', 'check-unavailable'].includes(state);
