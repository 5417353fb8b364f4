import { createContext, useContext } from 'react';
import type { AppEntry } from './app.ts';
import type { ReplyPieces } from './reply.ts';

/** What an app may know about the others without importing them. */
export interface KnownApps {
  /** Every app's entry with its label and icon, in display order. */
  appRegistry: readonly AppEntry[];
  /** Their cards for replies. A card is missing if its app is. */
  reply: ReplyPieces;
}

export const KnownAppsContext = createContext<KnownApps>({ appRegistry: [], reply: {} });

export function useApps(): KnownApps {
  return useContext(KnownAppsContext);
}
