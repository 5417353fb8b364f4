import { skipToken, useQuery } from '@tanstack/react-query';
import { usePhoneAccount } from '#/api/phoneDevice.ts';
import { useWork } from '#/api/useSave.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';

export const feelingsPhoneKey = ['feelings-phone'];

/** `isConfigured`: whether the phone is set up for the signed-in account. */
export function useFeelingsPhoneStatus() {
  const service = usePlatform().feelingsPhone;
  const account = usePhoneAccount()?.account;
  const status = useQuery({
    queryKey: [...feelingsPhoneKey, account],
    queryFn: service && account ? () => service.status() : skipToken,
    staleTime: 0,
    refetchInterval: 30_000,
  });
  const isConfigured = status.data?.configured === true && status.data.account === account;
  return { status, isConfigured };
}

export function usePhoneReminders() {
  const { feelingsPhone, notifications } = usePlatform();
  return useWork(
    async (reminders: boolean) => {
      if (reminders) await notifications.request().catch(() => {});
      await feelingsPhone?.preferences({ reminders });
      await feelingsPhone?.syncNow();
    },
    { changes: feelingsPhoneKey },
  );
}

/** A launcher that can't place the widget is no failure: the user is shown how to add it by hand. */
export function usePinWidget() {
  const { feelingsPhone } = usePlatform();
  return useWork(async () => feelingsPhone?.pinWidget().catch(() => {}), {
    changes: feelingsPhoneKey,
  });
}

/** The progress of a press on the widget, polled even after a failure. */
export function usePressStatus(requestId: string) {
  const { feelingsPhone } = usePlatform();
  return useQuery({
    queryKey: ['feelings-press', requestId],
    queryFn: () => {
      if (!feelingsPhone) throw new Error('Only a phone keeps presses.');
      return feelingsPhone.pressStatus({ requestId });
    },
    staleTime: 0,
    retry: false,
    refetchInterval: 1500,
  });
}
