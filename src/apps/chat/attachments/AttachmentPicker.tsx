/*
 * Connects one button to three file inputs, the attachment dialog and the skills page. On a narrow
 * screen the button opens the dialog's main view as a sheet. Otherwise it triggers a menu, whose
 * entries open the device's file picker, the dialog with the stored files, or the skills page.
 * Files from the device end up in `add`, whichever input they came through.
 */
import { ChevronRight, FolderOpen, Paperclip, Plus, Sparkles } from 'lucide-react';
import { type RefObject, useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { FileInput } from '#/ui/files/FileInput.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Menu, MenuItem, MenuRule } from '#/ui/kit/Menu.tsx';
import { hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import type { PickedSkill } from '../shared/handoff.ts';
import { useSkills } from '../skills/client.ts';
import { AttachmentDialog, type PickerView } from './AttachmentDialog.tsx';
import styles from './AttachmentPicker.module.css';
import { attachmentFileTypes, documentFileTypes } from './attachmentRules.ts';
import { useChatFiles } from './client.ts';
import type { Attachments } from './useAttachments.ts';

interface AttachmentPickerProps {
  attachments: Attachments;
  /** The message box, in which one types on. */
  box: RefObject<HTMLElement | null>;
  disabled: boolean;
  onSkill: (skill: PickedSkill) => void;
}

/** The plus button next to the message box. It opens a sheet on a narrow screen, else a menu. */
export function AttachmentPicker({ attachments, box, disabled, onSkill }: AttachmentPickerProps) {
  const narrow = useNarrowScreen();
  const navigate = useNavigate();
  // Null means that no dialog is rendered. The menu sets only 'files'; 'main' comes from the
  // narrow button, and 'skills' from an entry in the main view.
  const [view, setView] = useState<PickerView | null>(null);
  const [menuOpen, setMenuOpen] = useState(false);
  // Both conditions are needed: the menu shows the number of files before any view is set, and on
  // a narrow screen there is no menu, so only `view` can make this true.
  const files = useChatFiles(menuOpen || view !== null);
  const skills = useSkills();
  // The keys match the sources that `onChoose` reports, which selects the input by them. The
  // inputs are rendered beside the menu and the dialog, not inside, so they stay mounted when
  // either closes.
  const inputs = {
    files: useRef<HTMLInputElement>(null),
    photos: useRef<HTMLInputElement>(null),
    camera: useRef<HTMLInputElement>(null),
  };
  // A dialog stays open behind the device's picker and closes only once files come back. After the
  // menu's "Files" entry there is none, and setting null again changes nothing.
  const add = (picked: File[]) => {
    attachments.add(picked);
    setView(null);
    // On a touch screen, focusing the box could bring up the keyboard over the page.
    if (!hasTouchScreen()) box.current?.focus();
  };

  // Serves both layouts. Only the narrow one gets a click handler, as the menu opens from its
  // trigger. On a wide screen the spread value is false, which adds no props.
  const button = (
    <IconButton
      className={styles.button}
      label="Attach files"
      disabled={disabled}
      {...(narrow && { 'aria-haspopup': 'dialog', onClick: () => setView('main') })}
    >
      <Plus size={20} strokeWidth={1.75} aria-hidden="true" />
    </IconButton>
  );

  return (
    <>
      {narrow ? (
        button
      ) : (
        <Menu
          trigger={button}
          side="top"
          align="start"
          className={styles.menu}
          onOpenChange={setMenuOpen}
        >
          <MenuItem icon={<Paperclip {...icon} />} onSelect={() => inputs.files.current?.click()}>
            Files
          </MenuItem>
          <MenuItem
            icon={<FolderOpen {...icon} />}
            hint={files.data?.total ?? 0}
            onSelect={() => setView('files')}
          >
            Your Ostrel files
          </MenuItem>
          <MenuRule />
          <MenuItem
            icon={<Sparkles {...icon} />}
            hint={skills.data?.length ?? 0}
            onSelect={() => navigate('/chat/skills')}
          >
            Skills
            <ChevronRight {...icon} className={styles.onward} />
          </MenuItem>
        </Menu>
      )}
      {view && (
        <AttachmentDialog
          view={view}
          onView={setView}
          asSheet={narrow}
          files={files}
          attachments={attachments}
          onChoose={(source) => inputs[source].current?.click()}
          onPickSkill={onSkill}
        />
      )}
      <FileInput
        ref={inputs.files}
        aria-label="Attach file input"
        // Given picture types here, a phone first asks which of its file pickers to open.
        accept={narrow ? documentFileTypes : attachmentFileTypes}
        multiple
        onPick={add}
      />
      <FileInput
        ref={inputs.photos}
        aria-label="Attach photos input"
        accept="image/*"
        multiple
        onPick={add}
      />
      <FileInput
        ref={inputs.camera}
        aria-label="Take photo input"
        accept="image/*"
        capture="environment"
        onPick={add}
      />
    </>
  );
}

const icon = { size: 16, strokeWidth: 1.75, 'aria-hidden': true };
