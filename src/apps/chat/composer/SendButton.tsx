import { ArrowUp, Check, Square, Zap } from 'lucide-react';
import { useLongPress } from '#/ui/gestures/useLongPress.ts';
import styles from './SendButton.module.css';

const icons = { Save: Check, Stop: Square, 'Send now': Zap, Send: ArrowUp };

export type SendLabel = keyof typeof icons;

interface SendButtonProps {
  label: SendLabel;
  /** Without it the button is disabled. */
  onPress: (() => void) | undefined;
  onLongPress: (() => void) | undefined;
  describedBy: string | undefined;
}

export function SendButton({ label, onPress, onLongPress, describedBy }: SendButtonProps) {
  const { handlers, wasLongPress } = useLongPress(() => onLongPress?.(), onLongPress !== undefined);
  const Icon = icons[label];
  const isStop = label === 'Stop';
  return (
    <button
      // A second click on "Save" must not send the draft that is in the box again.
      key={label.replace(' now', '')}
      {...handlers}
      type="button"
      className={styles.button}
      aria-label={label}
      aria-describedby={describedBy}
      title={label}
      data-label={label}
      disabled={!onPress}
      // Keep the focus in the box, and a phone's keyboard open.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => wasLongPress() || onPress?.()}
    >
      <Icon
        size={isStop ? 12 : 18}
        fill={isStop ? 'currentColor' : 'none'}
        strokeWidth={2.25}
        aria-hidden="true"
      />
      {label === 'Send now' && label}
    </button>
  );
}
