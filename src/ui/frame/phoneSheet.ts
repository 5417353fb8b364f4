import { createContext, useContext } from 'react';

/** The sheets that take the sidebar's place on a phone. */
export type PhoneSheetKind = 'chats' | 'notes';

export const OpenPhoneSheetContext = createContext<(kind: PhoneSheetKind) => void>(() => {});

/** Gives the operation that opens a phone's sheet; elsewhere it does nothing. */
export function useOpenPhoneSheet(): (kind: PhoneSheetKind) => void {
  return useContext(OpenPhoneSheetContext);
}
