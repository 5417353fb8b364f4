import { createContext, useContext } from 'react';

/** The sheets that replace the sidebar on a phone. */
export type PhoneSheetKind = 'chats' | 'notes';

export const OpenPhoneSheetContext = createContext<(kind: PhoneSheetKind) => void>(() => {});

/** Returns the function that opens a sheet on a phone; elsewhere it does nothing. */
export function useOpenPhoneSheet(): (kind: PhoneSheetKind) => void {
  return useContext(OpenPhoneSheetContext);
}
