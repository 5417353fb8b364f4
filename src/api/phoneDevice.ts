/** A phone service talks to the server by itself, as one of the user's devices with its own key. */

import { useMemo } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { PhoneDevice } from '#/platform/phoneServices.ts';
import type { Platform } from '#/platform/platform.ts';
import { randomId } from '#/platform/randomId.ts';
import { unlessGone } from './ApiError.ts';
import { useCurrentUser } from './tokens.ts';

export type PhoneAccount = Pick<PhoneDevice, 'serverUrl' | 'account'>;

/** The account that a phone service works for; null without a chosen server or a signed-in user. */
export function usePhoneAccount(): PhoneAccount | null {
  const serverUrl = usePlatform().server.current();
  const userId = useCurrentUser()?.id;
  return useMemo(
    () => (serverUrl && userId ? { serverUrl, account: `${serverUrl}:${userId}` } : null),
    [serverUrl, userId],
  );
}

/** The server's answer to a registration. The key is passed to the service and stored nowhere else. */
export interface DeviceRegistration {
  device: { uuid: string };
  key: string;
}

export interface PhoneConnection {
  service: { configure(device: PhoneDevice): Promise<void>; stop(): Promise<void> };
  account: PhoneAccount;
  register(): Promise<DeviceRegistration>;
  remove(deviceId: string): Promise<unknown>;
  /** Aborted when the service is no longer wanted, for example after a sign-out during registration. */
  signal?: AbortSignal;
  /** Any further set-up that the service needs; a failure undoes everything. */
  finish?(): Promise<void>;
}

/** The latest set-up of each service. These promises never reject. */
const setUps = new WeakMap<object, Promise<void>>();

/** Resolves when no set-up of this service is in progress. */
export const phoneSetUpEnd = async (service: object): Promise<void> => setUps.get(service);

/** Registers this phone and passes the device to its service. A failure undoes both. */
export function connectPhone(connection: PhoneConnection): Promise<void> {
  const setUp = setUpPhone(connection);
  setUps.set(
    connection.service,
    setUp.catch(() => {}),
  );
  return setUp;
}

async function setUpPhone(connection: PhoneConnection): Promise<void> {
  const { service, account, signal } = connection;
  const { device, key } = await connection.register();
  try {
    signal?.throwIfAborted();
    await service.configure({ ...account, deviceId: device.uuid, deviceKey: key });
    await connection.finish?.();
  } catch (failure) {
    await service.stop().catch(() => {});
    await connection.remove(device.uuid).catch(() => {});
    throw failure;
  }
}

/** Removes the device, then stops its service. If the removal fails, the service keeps running. */
export async function disconnectPhone(
  { service, remove }: Pick<PhoneConnection, 'service' | 'remove'>,
  deviceId: string | null,
): Promise<void> {
  if (deviceId) await remove(deviceId).catch(unlessGone);
  await service.stop();
}

/** The id by which the server recognises a phone. It survives sign-outs and changes of the server. */
export function installationId({ storage }: Platform, storageKey: string): string {
  const id = storage.local.get(storageKey) || randomId();
  storage.local.set(storageKey, id);
  return id;
}

/** The name of this phone in the list of the user's devices. */
export async function phoneName({ timeRecorder }: Platform): Promise<string> {
  const hostName = await timeRecorder?.hostName().catch(() => null);
  return hostName?.trim().slice(0, 60) || 'Android phone';
}
