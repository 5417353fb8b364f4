/*
 * Keeps a stack of levels and shows the topmost one in a full-screen dialog. A panel pushes a
 * level; the header's back button and the browser's Back both go through the same function, which
 * shortens the stack or, at the first level, closes the sheet. Navigating to another page closes
 * it as well. The direction of the last move is stored with the stack, so that both change in one
 * render and the panel's styles can tell a push from a pop.
 */
import { Dialog } from '@base-ui/react/dialog';
import { ArrowLeft, X } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import { useLocation } from 'react-router';
import type { PhoneSheetPiece, SheetLevel } from '#/ui/app/app.ts';
import { useBackClosesDialog } from '#/ui/dialogs/backClosesDialog.ts';
import { DialogPopup } from '#/ui/dialogs/DialogPopup.tsx';
import { DialogPortal } from '#/ui/dialogs/DialogPortal.tsx';
import { isDialogEntry } from '#/ui/dialogs/dialogEntries.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { LogoMark } from '#/ui/kit/LogoMark.tsx';
import styles from './PhoneSheet.module.css';

interface PhoneSheetProps {
  sheet: PhoneSheetPiece;
  /**
   * Read once, when the sheet mounts; passing other levels later does not move a sheet that is
   * already open.
   */
  firstLevels: readonly SheetLevel[];
  onClose: () => void;
}

/** A full-screen sheet with the content that the sidebar has on a computer, one level at a time. */
export function PhoneSheet({ sheet, firstLevels, onClose }: PhoneSheetProps) {
  const [{ levels, direction }, show] = useState({ levels: firstLevels, direction: 'push' });
  useClosedByNavigation(onClose);
  const level = levels.at(-1);
  // The depth is the number of levels to keep. With three levels open, leaving the top one calls
  // leave(2), which keeps the first two; leave(0) would keep nothing, so it closes the sheet
  // instead.
  const leave = (depth: number) => {
    if (depth) show({ levels: levels.slice(0, depth), direction: 'pop' });
    else onClose();
  };
  return (
    <Dialog.Root open onOpenChange={onClose}>
      {levels.map((one, depth) => (
        <BackLeaves key={JSON.stringify(one)} onBack={() => leave(depth)} />
      ))}
      <DialogPortal backdropClass={styles.backdrop}>
        <DialogPopup className={styles.sheet}>
          <Dialog.Title className="visuallyHidden">{sheet.title}</Dialog.Title>
          <SheetHeader
            previousTitle={sheet.useLevelTitle(levels.at(-2))}
            onBack={() => leave(levels.length - 1)}
          />
          {level && (
            <div key={JSON.stringify(level)} className={styles.panel} data-direction={direction}>
              <sheet.Panel
                level={level}
                onPush={(next) => show({ levels: [...levels, next], direction: 'push' })}
              />
            </div>
          )}
        </DialogPopup>
      </DialogPortal>
    </Dialog.Root>
  );
}

/** Makes Back leave one level at a time. */
function BackLeaves({ onBack }: { onBack: () => void }) {
  // This hook sits in a component of its own because the number of levels varies, while a
  // component must call the same hooks on every render. Mounting or unmounting one per level keeps
  // to that.
  useBackClosesDialog(true, onBack);
  return null;
}

function SheetHeader({ previousTitle, onBack }: { previousTitle: string; onBack: () => void }) {
  return (
    <div className={styles.header}>
      {previousTitle ? (
        <button type="button" className={styles.back} onClick={onBack}>
          <ArrowLeft size={20} strokeWidth={1.75} aria-hidden="true" />
          <span>{previousTitle}</span>
        </button>
      ) : (
        <span className={styles.product}>
          <LogoMark size={28} />
          Ostrel
        </span>
      )}
      <Dialog.Close render={<IconButton label="Close" />}>
        <X size={20} strokeWidth={1.75} aria-hidden="true" />
      </Dialog.Close>
    </div>
  );
}

function useClosedByNavigation(onClose: () => void): void {
  const { key } = useLocation();
  // State without a setter holds the location key from the first render, so the effect's first run
  // finds both keys equal and leaves the sheet open.
  const [openedAt] = useState(key);
  // An effect event sees the latest onClose without being a dependency, so a new callback from the
  // parent does not run the check again.
  const follow = useEffectEvent(() => {
    // A dialog over the sheet may have added its own history entry for the same page.
    if (key !== openedAt && !isDialogEntry()) onClose();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: checked after every navigation.
  useEffect(() => follow(), [key]);
}
