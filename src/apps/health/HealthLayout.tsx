import { type ComponentType, Suspense } from 'react';
import { Outlet, useLocation } from 'react-router';
import { HealthToastProvider } from './HealthToastProvider.tsx';
import { hasMedicineSheet } from './shared/medicineSheet.ts';

export interface HealthLayoutProps {
  /** Drawn, and so fetched, only while the address asks for a sheet. */
  MedicineSheet?: ComponentType | undefined;
}

/** What stands around every page of Health: the toast, and a medicine's sheet over the page. */
export function HealthLayout({ MedicineSheet }: HealthLayoutProps) {
  const { search } = useLocation();
  return (
    <HealthToastProvider>
      <Outlet />
      {MedicineSheet && hasMedicineSheet(search) && (
        <Suspense>
          <MedicineSheet />
        </Suspense>
      )}
    </HealthToastProvider>
  );
}
