import { type ComponentType, Suspense } from 'react';
import { Outlet, useLocation } from 'react-router';
import { HealthToastProvider } from './HealthToastProvider.tsx';
import { hasMedicineSheet } from './shared/medicineSheet.ts';

export interface HealthLayoutProps {
  /** Rendered, and so fetched, only while the address names a sheet. */
  MedicineSheet?: ComponentType | undefined;
}

/** Wraps every page of Health: adds the toast, and a medicine's sheet over the page. */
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
