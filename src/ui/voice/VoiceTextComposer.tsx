import { type KeyboardEvent, type ReactNode, type SyntheticEvent, useEffect, useRef } from 'react';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';
import { RecordButton } from './RecordButton.tsx';
import type { VoiceInput } from './useVoiceInput.ts';
import { VoiceStatus } from './VoiceStatus.tsx';
import styles from './voice.module.css';

interface VoiceTextComposerProps {
  text: string;
  onChange: (text: string) => void;
  onSubmit: () => void;
  voice: VoiceInput;
  /** Whether the server can transcribe; undefined while unknown. */
  configured: boolean | undefined;
  admin?: boolean;
  /** One can go on typing and speaking, but not submit. */
  busy?: boolean;
  textOnly?: boolean;
  /** Also the text box's accessible name. */
  placeholder: string;
  /** Enter starts a new line; only Ctrl+Enter or ⌘+Enter submits. */
  multiline?: boolean;
  /** Shown at the end of the row below the text box, such as a submit button. */
  children?: ReactNode;
}

/** A text box to type or speak into. */
export function VoiceTextComposer({
  text,
  onChange,
  onSubmit,
  voice,
  configured,
  admin = false,
  busy = false,
  textOnly = false,
  placeholder,
  multiline = false,
  children,
}: VoiceTextComposerProps) {
  const isOccupied = busy || voice.isActive;
  const box = useFocusAfterwards(isOccupied);

  const submit = (event: SyntheticEvent) => {
    event.preventDefault();
    if (!isOccupied && text.trim()) onSubmit();
  };
  const submitOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
    if ((event.ctrlKey || event.metaKey) === multiline) submit(event);
  };
  // Handled by the form, because "Stop" has the focus while recording.
  const recordOnCtrlM = (event: KeyboardEvent) => {
    if (!event.ctrlKey || event.altKey || event.key.toLowerCase() !== 'm') return;
    if (textOnly || !configured) return;
    event.preventDefault();
    if (event.repeat) return;
    if (voice.state === 'recording') voice.stop();
    else if (!voice.isActive) voice.start();
  };

  return (
    <form className={styles.stack} onSubmit={submit} onKeyDown={recordOnCtrlM}>
      <GrowingTextArea
        ref={box}
        rows={2}
        aria-label={placeholder}
        placeholder={placeholder}
        value={text}
        onChange={onChange}
        onKeyDown={submitOnEnter}
      />
      {!textOnly && <VoiceStatus voice={voice} />}
      {!voice.isActive && (
        <div className={styles.row}>
          <div className={styles.actions}>{children}</div>
          {!textOnly && voice.state !== 'unsupported' && (
            <RecordButton configured={configured} admin={admin} onClick={voice.start} />
          )}
        </div>
      )}
    </form>
  );
}

/** Recording and sending take the focus from the text box; it returns unless the user has moved on. */
function useFocusAfterwards(isOccupied: boolean) {
  const box = useRef<HTMLTextAreaElement>(null);
  const wasOccupied = useRef(false);
  useEffect(() => {
    const hasEnded = wasOccupied.current && !isOccupied;
    wasOccupied.current = isOccupied;
    // On a touch screen, the keyboard would cover what has just arrived.
    if (!hasEnded || hasTouchScreen()) return;
    const { activeElement, body } = document;
    if (activeElement === body || box.current?.form?.contains(activeElement)) {
      box.current?.focus({ preventScroll: true });
    }
  }, [isOccupied]);
  return box;
}
