import { Mic } from 'lucide-react';
import { useId } from 'react';
import { Link } from 'react-router';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './voice.module.css';

interface RecordButtonProps {
  /** Whether the server can transcribe. While undefined, the button is disabled without an explanation. */
  configured: boolean | undefined;
  /** Whether the user can set it up: then a link shows where. */
  admin?: boolean | undefined;
  disabled?: boolean | undefined;
  label?: string;
  onClick: () => void;
}

const notSetUp = 'Ask an admin to set up Deepgram in Settings to use voice notes';

export function RecordButton({
  configured,
  admin = false,
  disabled = false,
  label = 'Record a voice note',
  onClick,
}: RecordButtonProps) {
  const hintId = useId();
  const explains = configured === false;
  return (
    <div className={styles.record}>
      <IconButton
        className={styles.microphone}
        label={label}
        title={explains ? notSetUp : label}
        aria-describedby={explains ? hintId : undefined}
        disabled={disabled || !configured}
        onClick={onClick}
      >
        <Mic size={20} strokeWidth={1.75} aria-hidden="true" />
      </IconButton>
      {explains && (
        <p className={styles.hint} hidden={!admin}>
          <span id={hintId}>{notSetUp}</span> · <Link to="/admin#providers">Settings</Link>
        </p>
      )}
    </div>
  );
}
