import { Dialog } from '@base-ui/react/dialog';
import { ArrowLeft, X } from 'lucide-react';
import { type MouseEvent, useEffect, useEffectEvent, useState } from 'react';
import { type To, useLocation, useNavigate } from 'react-router';
import { isInAppPath } from '#/platform/addresses.ts';
import type { PhoneSheetPiece, SheetLevel } from '#/ui/app/app.ts';
import { DialogPortal } from '#/ui/dialogs/DialogPortal.tsx';
import { isDialogEntry } from '#/ui/dialogs/dialogEntries.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { LogoMark } from '#/ui/kit/LogoMark.tsx';
import styles from './PhoneSheet.module.css';
import { usePhoneDrawer } from './phoneDrawer.ts';

interface PhoneSheetProps {
  sheet: PhoneSheetPiece;
  firstLevels: readonly SheetLevel[];
  onClose: () => void;
}

/** A sheet over the whole phone: what the sidebar holds on a computer, one level at a time. */
export function PhoneSheet({ sheet, firstLevels, onClose }: PhoneSheetProps) {
  const { drawer, levels, direction } = usePhoneDrawer(firstLevels, onClose);
  const leaveFor = useLeaveFor(drawer, onClose);
  const level = levels.at(-1);

  const takeOverLink = (event: MouseEvent) => {
    const path = pathOfPlainPress(event);
    if (!path) return;
    event.preventDefault();
    event.stopPropagation();
    leaveFor(path);
  };
  return (
    <Dialog.Root open onOpenChange={() => drawer.close()}>
      <DialogPortal backdropClass={styles.backdrop}>
        <Dialog.Popup className={styles.sheet} onClickCapture={takeOverLink}>
          <Dialog.Title className="visuallyHidden">{sheet.title}</Dialog.Title>
          <DrawerHeader
            previousTitle={sheet.useLevelTitle(levels.at(-2))}
            onBack={() => drawer.back()}
          />
          {level && (
            <div key={JSON.stringify(level)} className={styles.panel} data-direction={direction}>
              <sheet.Panel level={level} onPush={(next) => drawer.push(next)} />
            </div>
          )}
        </Dialog.Popup>
      </DialogPortal>
    </Dialog.Root>
  );
}

function DrawerHeader({ previousTitle, onBack }: { previousTitle: string; onBack: () => void }) {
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

/**
 * Goes to another page with the sheet's history entries taken back first, so that Back then leads
 * to the page from which the sheet was opened. Navigations made elsewhere are put right as well.
 */
function useLeaveFor(drawer: ReturnType<typeof usePhoneDrawer>['drawer'], onClose: () => void) {
  const location = useLocation();
  const navigate = useNavigate();
  const [openedAt] = useState(location.key);

  const leaveFor = (target: To, state?: unknown) =>
    drawer.close(() => {
      onClose();
      navigate(target, { state });
    });
  const followNavigation = useEffectEvent(() => {
    // A dialog over the sheet may have an entry of its own, for the same page.
    if (location.key !== openedAt && !isDialogEntry()) leaveFor(location, location.state);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: looked at after every navigation.
  useEffect(() => followNavigation(), [location.key]);
  return (path: string) => leaveFor(path);
}

/** Where a press on a link leads, unless the link or the browser sees to it. */
function pathOfPlainPress(event: MouseEvent): string | null {
  const link = event.target instanceof Element ? event.target.closest('a') : null;
  const modified = event.ctrlKey || event.metaKey || event.shiftKey || event.altKey;
  const path = link?.getAttribute('href');
  if (!path || modified || link?.hasAttribute('data-chat-row')) return null;
  return isInAppPath(path) ? path : null;
}
