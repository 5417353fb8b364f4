import * as z from 'zod/mini';
import type { KeyValueStore, ShellManifest } from '#/platform/platform.ts';
import { readStored } from '#/platform/readStored.ts';

const interfaceDatesKey = 'ostrel-interface-dates';

/** The date of an interface build, if a manifest has provided it. */
export function interfaceDate(store: KeyValueStore, build: string | null): string | null {
  return build === null ? null : (readDates(store).get(build) ?? null);
}

/** Stores only the dates of the running build and of the available one. */
export function rememberInterfaceDate(
  store: KeyValueStore,
  running: string,
  { build, builtAt }: ShellManifest,
): void {
  if (!builtAt) return;
  const known = interfaceDate(store, running);
  const dates = { ...(known && { [running]: known }), [build]: builtAt };
  store.set(interfaceDatesKey, JSON.stringify(dates));
}

function readDates(store: KeyValueStore): Map<string, string> {
  const dates = readStored(store, interfaceDatesKey, z.record(z.string(), z.unknown()));
  return new Map(Object.entries(dates ?? {}).filter(hasDate));
}

const hasDate = (entry: [string, unknown]): entry is [string, string] =>
  typeof entry[1] === 'string';
