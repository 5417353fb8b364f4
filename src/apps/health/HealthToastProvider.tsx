import type { ReactNode } from 'react';
import { ToastProvider } from '#/ui/page/ToastProvider.tsx';

/** Wraps every page of Health, and any widget that needs `useToast` on Home. */
export function HealthToastProvider({ children }: { children: ReactNode }) {
  return <ToastProvider shownFor={5000}>{children}</ToastProvider>;
}
