import { createContext, useContext } from 'react';
import type { AppEntry } from './app.ts';
import type { ReplyPieces } from './reply.ts';

/** What an app may know of the others without importing them. */
export interface KnownApps {
  /** Every app's entry with its label and icon, in the order in which they are offered. */
  appRegistry: readonly AppEntry[];
  /** What they draw in a reply. A piece is missing when its app is. */
  reply: ReplyPieces;
}

export const KnownAppsContext = createContext<KnownApps>({ appRegistry: [], reply: {} });

export function useApps(): KnownApps {
  return useContext(KnownAppsContext);
}
