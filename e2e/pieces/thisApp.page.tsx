/*
 * Shows the app's settings with the update button in a header above them, both below one
 * UpdateProvider, so they share whatever it provides.
 */
import type { ReactNode } from 'react';
import { ThisAppSettings } from '#/shell/thisApp/ThisAppSettings.tsx';
import { UpdateButton } from '#/shell/updates/UpdateButton.tsx';
import { UpdateProvider } from '#/shell/updates/UpdateProvider.tsx';

export default function ThisAppPage() {
  return (
    <UpdateProvider>
      <main style={{ maxWidth: 720, margin: '0 auto', padding: 16 }}>
        <header style={{ display: 'flex', justifyContent: 'space-between', height: 48 }}>
          <h1>Settings</h1>
          <UpdateButton />
        </header>
        <ThisAppSettings Frame={Frame} />
      </main>
    </UpdateProvider>
  );
}

/**
 * Defined below its use, which works since ThisAppPage reads it only while rendering, when the
 * module has already run.
 */
const Frame = ({ label, children }: { label: string; children: ReactNode }) => (
  <section aria-label={label}>
    <h2>{label}</h2>
    <div style={{ display: 'grid', gap: 12 }}>{children}</div>
  </section>
);
