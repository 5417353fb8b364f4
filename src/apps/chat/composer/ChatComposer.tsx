/*
 * Renders the message box and works out what its keys, pastes and button do; the text itself lives
 * with the parent and comes back through `value`. Typed, dictated and pasted input passes through
 * handlers here, which either change the text through `onChange` or hand pictures and skills up.
 * `useSending` turns the same props into one verdict on sending, shared by the Enter key and the
 * button, so both obey the same limits. Editing a queued message, a running reply and an open
 * attachment prompt each change which parts are shown or usable.
 */
import { X } from 'lucide-react';
import {
  type ClipboardEvent,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useId,
  useState,
} from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { Platform } from '#/platform/platform.ts';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import { RecordButton } from '#/ui/voice/RecordButton.tsx';
import { withTranscript } from '#/ui/voice/records.ts';
import { VoiceStatus } from '#/ui/voice/VoiceStatus.tsx';
import type { PickedSkill } from '../shared/handoff.ts';
import { useSkills } from '../skills/client.ts';
import { SkillChip } from '../skills/SkillChip.tsx';
import styles from './ChatComposer.module.css';
import { SendButton, type SendLabel } from './SendButton.tsx';
import { SkillPicker } from './SkillPicker.tsx';
import { useDictation } from './useDictation.ts';
import { useSkillTypeahead } from './useSkillTypeahead.ts';

/**
 * Exactly 8000 characters can still be sent, 8001 cannot. `useSending` checks the limit too,
 * because text set by code, such as an appended transcript, isn't typed into the box. The counter
 * appears from 7001 characters.
 */
const composerMaxLength = 8000;
/** The buttons under a long text must stay visible above a phone's keyboard. */
const composerMaxHeight = 'min(240px, 36dvh)';

export interface ChatComposerProps {
  value: string;
  onChange: (text: string) => void;
  /** With `steer`, the running reply reads the message at once. */
  onSubmit: (steer: boolean) => void;
  box: RefObject<HTMLTextAreaElement | null>;
  label?: string;
  placeholder?: string;
  skill: PickedSkill | null;
  /** Null removes it. */
  onSkill: (skill: PickedSkill | null) => void;
  /** A reply is running. */
  busy?: boolean;
  /**
   * Without it the "Stop" button is shown disabled.
   */
  onStop?: (() => void) | undefined;
  unavailable: boolean;
  /** Set only while a queued message is being edited. */
  onCancelEdit?: (() => void) | undefined;
  /**
   * During an edit this is about the queued message, not about the files in the tray:
   * `ComposerForm` passes `editedHasMore` then.
   */
  hasFiles: boolean;
  uploading: boolean;
  onPasteFiles: (pictures: File[]) => void;
  modelPicker: ReactNode;
  attachmentPicker: ReactNode;
  attachmentTray: ReactNode;
  attachmentPrompt: ReactNode;
}

/** The message box. It decides when a message can be sent; its parent decides where to. */
export function ChatComposer(props: ChatComposerProps) {
  const { value, onChange, box, skill, onSkill, onCancelEdit, uploading, attachmentPrompt } = props;
  const { busy = false, unavailable, placeholder = 'Ask Ostrel anything' } = props;
  const platform = usePlatform();
  const narrow = useNarrowScreen();
  const uploadStatus = useId();
  // The presence of the callback is the only sign of an edit, so a parent must pass undefined, not
  // an idle function, when nothing is being edited.
  const editing = onCancelEdit !== undefined;
  // An open attachment prompt disables the box and sending just as a missing service does, but
  // only the latter changes the placeholder.
  const locked = unavailable || Boolean(attachmentPrompt);

  const focusBox = () => box.current?.focus({ preventScroll: true });
  const dictation = useDictation(unavailable, (said) => {
    onChange(withTranscript(value, said));
    focusBox();
  });
  // While dictation is active nothing can be sent, or the message would leave without the words
  // still being transcribed.
  const sending = useSending(props, locked || dictation.voice.isActive);
  const skills = useSkills().data ?? [];
  // Skills are offered only while none is picked, so a message carries at most one. Picking one
  // empties the whole box, including the text that was typed to find it.
  const typeahead = useSkillTypeahead(value, !skill && !editing && !locked, skills, (picked) => {
    onChange('');
    onSkill({ name: picked.name, title: picked.title });
    focusBox();
  });

  const onKeyDown = (event: KeyboardEvent) => {
    // One browser ends the composition first and marks the Enter key only with this code.
    const isComposing = event.nativeEvent.isComposing || event.keyCode === 229;
    // The typeahead sees each key first, and a key that it takes must stop here. Otherwise one
    // Enter could both pick a skill and send, and one Escape could both close the list and cancel
    // an edit.
    if (isComposing || typeahead.onKeyDown(event)) return;
    if (event.key === 'Escape') onCancelEdit?.();
    if (event.key !== 'Enter' || event.shiftKey || typesOnGlass(platform)) return;
    // Prevented even when nothing can be sent, so a plain Enter on a hardware keyboard doesn't
    // leave a line break in the box.
    event.preventDefault();
    // Held down, it would send what is in the box after an edited message.
    if (!event.repeat) sending.submit(event.ctrlKey || event.metaKey);
  };
  const onPaste = (event: ClipboardEvent) => {
    const pictures = [...event.clipboardData.files].filter(({ type }) => type.startsWith('image/'));
    // Returning without `preventDefault` leaves the paste to the browser, so any text on the
    // clipboard still arrives in the box.
    if (narrow || editing || pictures.length === 0) return;
    // Cells of a spreadsheet are copied with a picture of them.
    const copied = new DOMParser().parseFromString(
      event.clipboardData.getData('text/html'),
      'text/html',
    );
    // Copied HTML with any visible text is pasted as text. A picture copied from a web page brings
    // HTML with just an image element, whose text is empty, so it goes on as a file.
    if (copied.body.textContent.trim()) return;
    event.preventDefault();
    props.onPasteFiles(pictures);
  };

  // Blank text counts here, unlike in `useSending`: two spaces already move the pickers into the
  // options row, but they can't be sent.
  const hasText = value !== '';
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only handles the keys of its children
    <div className={styles.composer} onKeyDown={dictation.onKeyDown}>
      <div className={styles.card} data-editing={editing || undefined}>
        {typeahead.open && <SkillPicker typeahead={typeahead} />}
        {skill && !editing && (
          <div className={styles.skill}>
            <SkillChip
              skill={skill}
              onRemove={() => {
                onSkill(null);
                // The chip's button disappears with the skill, and the focus would be lost with
                // it.
                focusBox();
              }}
            />
          </div>
        )}
        {attachmentPrompt}
        {!editing && props.attachmentTray}
        <div
          className={styles.row}
          data-has-text={hasText || undefined}
          data-replying={busy || undefined}
        >
          {editing && (
            <IconButton
              className={styles.cancel}
              label="Cancel edit"
              title="Cancel edit"
              onClick={onCancelEdit}
            >
              <X size={20} strokeWidth={1.75} aria-hidden="true" />
            </IconButton>
          )}
          {!editing && !hasText && props.attachmentPicker}
          <GrowingTextArea
            {...typeahead.boxProps}
            ref={box}
            bare
            className={styles.box}
            aria-label={props.label ?? 'Message Ostrel'}
            placeholder={
              unavailable ? unavailableText : busy ? 'Write your next message…' : placeholder
            }
            maxLength={composerMaxLength}
            maxHeight={composerMaxHeight}
            disabled={locked}
            value={value}
            onChange={onChange}
            onKeyDown={onKeyDown}
            onPaste={onPaste}
          />
          {hasText ? (
            <fieldset className={styles.options} aria-label="Message options">
              {!editing && props.attachmentPicker}
              {props.modelPicker}
            </fieldset>
          ) : (
            props.modelPicker
          )}
          {sending.button ? (
            <SendButton {...sending.button} describedBy={uploading ? uploadStatus : undefined} />
          ) : (
            <RecordButton label="Dictate" {...dictation.button} />
          )}
        </div>
      </div>
      {uploading && (
        <p id={uploadStatus} className={styles.status} role="status">
          Wait for files to finish uploading before sending.
        </p>
      )}
      <VoiceStatus voice={dictation.voice} showAudio={false} />
      {value.length > composerMaxLength - 1000 && (
        <p className={styles.counter} data-over={value.length > composerMaxLength || undefined}>
          {value.length.toLocaleString()} / {composerMaxLength.toLocaleString()}
        </p>
      )}
    </div>
  );
}

const unavailableText = 'Chat is unavailable until the AI service is set up';

/** On-screen keyboards have no Shift+Enter, so Enter starts a new line there. */
const typesOnGlass = ({ info, server }: Platform) =>
  info.shell === 'android' || server.askShellToChange !== undefined || hasTouchScreen();

/** Whether the message can be sent, and the button for it; none while there is nothing to send. */
function useSending(props: ChatComposerProps, blocked: boolean) {
  const { value, busy = false, uploading, unavailable } = props;
  const [sendNow, setSendNow] = useState(false);
  const editing = props.onCancelEdit !== undefined;
  // A running upload counts as content, so during a reply the button reads "Send", disabled,
  // rather than "Stop".
  const hasContent = value.trim() !== '' || props.hasFiles || uploading || props.skill !== null;
  const canSubmit = hasContent && !uploading && !blocked && value.length <= composerMaxLength;
  // An edit is only saved, so it never steers the running reply, even with Ctrl+Enter.
  const canSteer = busy && !editing;

  // The key handler calls this without looking at the button, so the check has to be repeated
  // here. Clearing `sendNow` afterwards makes a long press count for one message.
  function submit(steer: boolean) {
    if (!canSubmit) return;
    props.onSubmit(canSteer && steer);
    setSendNow(false);
  }

  // The order matters. An edit whose text was deleted shows "Save", disabled, and not "Stop". An
  // empty box gets "Stop" only during a reply, since the button is null otherwise. With text and a
  // reply running, a long press turns "Send" into "Send now", and another turns it back.
  function label(): SendLabel {
    if (editing) return 'Save';
    if (!hasContent) return 'Stop';
    return busy && sendNow ? 'Send now' : 'Send';
  }

  const send = canSubmit ? () => submit(sendNow) : undefined;
  // Depends on content rather than on `canSubmit`, so the user can already choose "Send now" while
  // files are uploading.
  const canSwitch = canSteer && hasContent && !unavailable;
  const button = {
    label: label(),
    onPress: label() === 'Stop' ? props.onStop : send,
    onLongPress: canSwitch ? () => setSendNow(!sendNow) : undefined,
  };
  // Null makes the composer show the dictation button in its place.
  return { submit, button: hasContent || busy || editing ? button : null };
}
