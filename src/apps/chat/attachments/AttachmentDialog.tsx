/*
 * Shows one of three views in a dialog or a sheet: the main list of sources, the user's stored
 * files, or the skills. The caller owns the current view: moving on, going back and closing all go
 * through `onView`, and nothing here remembers where the user is. The files come in as the
 * caller's query result, while the skills are read here. Adding stored files or picking a skill
 * hands the choice to the caller and then closes.
 */
import {
  ArrowLeft,
  Camera,
  ChevronRight,
  FolderOpen,
  Image,
  type LucideIcon,
  Paperclip,
  Sparkles,
  X,
} from 'lucide-react';
import { type ReactNode, useEffect, useRef } from 'react';
import frame from '#/ui/dialogs/Dialog.module.css';
import { Dialog } from '#/ui/dialogs/Dialog.tsx';
import { DialogPopup } from '#/ui/dialogs/DialogPopup.tsx';
import { DialogPortal } from '#/ui/dialogs/DialogPortal.tsx';
import { SheetPopup } from '#/ui/dialogs/SheetPopup.tsx';
import { FileViewerProvider } from '#/ui/files/FileViewer.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import type { PickedSkill } from '../shared/handoff.ts';
import { useSkills } from '../skills/client.ts';
import { MakeSkillBox } from '../skills/MakeSkillBox.tsx';
import { SkillChoiceList } from '../skills/SkillChoiceList.tsx';
import styles from './AttachmentDialog.module.css';
import type { useChatFiles } from './client.ts';
import { ServerFilePicker } from './ServerFilePicker.tsx';
import type { Attachments } from './useAttachments.ts';

/**
 * Each key is a view. Its text serves as the heading and as the popup's label, and for files and
 * skills also names the entry that leads there.
 */
const titles = { main: 'Add to your message', files: 'Your Ostrel files', skills: 'Skills' };

/**
 * Taken from the titles, so a view can't exist without one. A new view also needs its own branch
 * in the popup, or only the header would show.
 */
export type PickerView = keyof typeof titles;

interface AttachmentDialogProps {
  view: PickerView;
  /** Null closes it. */
  onView: (view: PickerView | null) => void;
  /**
   * Also decides whether there is a way back: only a sheet shows the button that returns to the
   * main view.
   */
  asSheet: boolean;
  /**
   * The whole query result, because the files view needs its pending and error states besides the
   * data.
   */
  files: ReturnType<typeof useChatFiles>;
  attachments: Attachments;
  /** Opens one of the device's own file pickers. */
  onChoose: (source: 'camera' | 'photos' | 'files') => void;
  onPickSkill: (skill: PickedSkill) => void;
}

/** Everything that can be added to a message. Opened from a menu, it only shows the files. */
export function AttachmentDialog({
  view,
  onView,
  asSheet,
  files,
  attachments,
  onChoose,
  onPickSkill,
}: AttachmentDialogProps) {
  // If this changes while the dialog is open, React sees another component type and mounts the
  // content anew, so state kept inside the popup is lost. The view survives, since the caller
  // holds it.
  const Popup = asSheet ? SheetPopup : DialogPopup;
  const skills = useSkills();
  // Falls back to 0 until the query has data, so a count of 0 can also mean that the files are
  // still loading.
  const total = files.data?.total ?? 0;
  // The dialog is rendered with a fixed `open`, so it goes away only when the caller stops
  // rendering it. That is why any change of the open state is passed on as null.
  const close = () => onView(null);
  // Gets the focus on opening and after each change of view. Its tabIndex of -1 lets code focus it
  // without making it a stop for the Tab key.
  const heading = useRef<HTMLHeadingElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the pressed button is gone with its view
  useEffect(() => heading.current?.focus(), [view]);

  return (
    <Dialog open onOpenChange={close}>
      <DialogPortal>
        <Popup
          className={classes(!asSheet && frame.frame, styles.picker)}
          aria-label={titles[view]}
        >
          <div className={styles.header}>
            {asSheet && view !== 'main' && (
              <IconButton label="Back to attachment picker" onClick={() => onView('main')}>
                <ArrowLeft {...icon} />
              </IconButton>
            )}
            <h2 ref={heading} className={styles.title} tabIndex={-1}>
              {titles[view]} {view === 'files' && <span className={styles.count}>{total}</span>}
            </h2>
            <IconButton label="Close attachment picker" onClick={close}>
              <X {...icon} />
            </IconButton>
          </div>
          {view === 'main' && (
            <div className={styles.entries}>
              <Entry Icon={Camera} label="Take a photo" onClick={() => onChoose('camera')} />
              <Entry Icon={Image} label="Photos" onClick={() => onChoose('photos')} />
              <Entry Icon={Paperclip} label="Files" onClick={() => onChoose('files')}>
                PDF, Word, text
              </Entry>
              <Entry Icon={FolderOpen} label={titles.files} onClick={() => onView('files')}>
                {total}
              </Entry>
              <hr />
              <Entry Icon={Sparkles} label={titles.skills} onClick={() => onView('skills')}>
                {skills.data?.length ?? 0}
                <ChevronRight {...icon} size={16} />
              </Entry>
            </div>
          )}
          {view === 'files' && (
            // A viewer inside the dialog is on top of it, and Escape closes only the viewer.
            <FileViewerProvider>
              <ServerFilePicker
                files={files.data?.files ?? []}
                existing={attachments.files}
                loading={files.isPending}
                error={files.isError}
                onAdd={(selected) => {
                  attachments.reuse(selected);
                  close();
                }}
              />
            </FileViewerProvider>
          )}
          {view === 'skills' && <SkillsView onPick={onPickSkill} onDone={close} />}
        </Popup>
      </DialogPortal>
    </Dialog>
  );
}

/**
 * Read only when a component renders, by which time the whole module has run, so it may stand
 * below its first use.
 */
const icon = { size: 20, strokeWidth: 1.75, 'aria-hidden': true };

interface EntryProps {
  Icon: LucideIcon;
  label: string;
  onClick: () => void;
  /**
   * A caption after the label, such as a count. A count of 0 is shown too, as React renders that
   * number.
   */
  children?: ReactNode;
}

function Entry({ Icon, label, onClick, children }: EntryProps) {
  return (
    <button type="button" className={styles.entry} onClick={onClick}>
      <Icon {...icon} />
      {label} <span className={styles.caption}>{children}</span>
    </button>
  );
}

function SkillsView({
  onPick,
  onDone,
}: {
  onPick: (skill: PickedSkill) => void;
  /**
   * Also called when a skill is started in the box or opened from the list, so it doesn't imply
   * that one was picked.
   */
  onDone: () => void;
}) {
  // The dialog's own call only feeds the count in the main view. This one also provides the
  // loading state, the error and the retry.
  const skills = useSkills();
  return (
    <div className={styles.skills}>
      <p className={styles.hint}>Tap one to use it in this message.</p>
      <MakeSkillBox onStarted={onDone} />
      {skills.isPending && <LoadingLine>Loading skills…</LoadingLine>}
      {skills.isError && (
        <ReadFailure
          isFirst={!skills.data}
          action={{ label: 'Try again', run: () => skills.refetch() }}
        >
          Could not load skills.
        </ReadFailure>
      )}
      <SkillChoiceList
        skills={skills.data ?? []}
        onPick={(skill) => {
          // `onDone` closes the dialog, so one tap both picks and leaves. A second skill takes
          // opening it again.
          onPick(skill);
          onDone();
        }}
        onOpen={onDone}
      />
    </div>
  );
}
