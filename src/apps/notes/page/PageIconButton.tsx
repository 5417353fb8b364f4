/*
 * Lets the user change a page's icon and colour from a button that shows the current pair. Each
 * choice is saved at once through one mutation, which always sends icon and colour together, and a
 * failed save is reported next to the button.
 */
import { memo, useState } from 'react';
import { IconPickerPopover } from '#/ui/iconPicker/IconPickerPopover.tsx';
import { normalizeIconReference } from '#/ui/icons/iconReference.ts';
import { paletteIndex } from '#/ui/icons/palette.ts';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useSetNoteIcon } from '../client.ts';
import { NoteIcon } from '../NoteIcon.tsx';
import type { NotebookEntry } from '../records.ts';
import styles from './NotePage.module.css';

export const PageIconButton = memo(function PageIconButton({ entry }: { entry: NotebookEntry }) {
  const [open, setOpen] = useState(false);
  const save = useSetNoteIcon(entry);
  const icon = normalizeIconReference(entry.icon);
  const color = paletteIndex(entry.color);
  const close = () => setOpen(false);
  // A colour needs an icon to go with it: picking one on a page without an icon saves
  // 'icon:file-text' too. The picker then stays open unless the save fails.
  return (
    <>
      <IconPickerPopover
        title="Page icon"
        open={open}
        onOpenChange={setOpen}
        icon={icon}
        color={color}
        allowRemove
        onSelect={(chosen) => {
          // Removing the icon clears its colour as well; choosing another icon keeps the current
          // colour.
          save.mutate({ icon: chosen, color: chosen ? color : null });
          close();
        }}
        // Closed after a failure, or the picker would cover the error message.
        onColorChange={(chosen) =>
          save.mutateAsync({ icon: icon ?? 'icon:file-text', color: chosen }).catch(close)
        }
        trigger={
          <button type="button" className={styles.iconButton} aria-label="Change page icon">
            <NoteIcon page={{ icon, color }} variant="tile" size="lg" />
          </button>
        }
      />
      <SaveFailure withoutReason saving={save} className={styles.iconFailure}>
        Could not save this icon.
      </SaveFailure>
    </>
  );
});
