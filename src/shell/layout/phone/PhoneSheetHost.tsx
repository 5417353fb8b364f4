import { useState } from 'react';
import { useLocation } from 'react-router';
import type { PhoneSheetPiece } from '#/ui/app/app.ts';
import type { PhoneSheetKind } from '#/ui/frame/phoneSheet.ts';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import { useRegistry } from '../../registry.ts';

const PhoneSheet = lazyScreen(async () => (await import('./PhoneSheet.tsx')).PhoneSheet);

interface PhoneSheetHostProps {
  kind: PhoneSheetKind | null;
  onClose: () => void;
}

/** Shows the requested sheet as soon as its app knows the level to open it at. */
export function PhoneSheetHost({ kind, onClose }: PhoneSheetHostProps) {
  const sheet = useRegistry().phoneSheets.find((one) => one.kind === kind);
  if (!sheet) return null;
  return (
    <OverPage key={kind} onClose={onClose}>
      <SheetOnceKnown sheet={sheet} onClose={onClose} />
    </OverPage>
  );
}

function SheetOnceKnown({ sheet, onClose }: { sheet: PhoneSheetPiece; onClose: () => void }) {
  const { pathname } = useLocation();
  const [openedOn] = useState(pathname);
  const firstLevels = sheet.useFirstLevels(openedOn);
  return firstLevels && <PhoneSheet sheet={sheet} firstLevels={firstLevels} onClose={onClose} />;
}
