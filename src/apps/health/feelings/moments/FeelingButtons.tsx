/*
 * Draws a button for each feeling on offer and passes the pressed one to `onPress`.
 */
import { isUnsaved } from '#/platform/randomId.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import shared from '../feelings.module.css';
import { type Feeling, offered } from '../records.ts';
import { tint } from '../tint.ts';
import styles from './moments.module.css';

interface FeelingButtonsProps {
  feelings: readonly Feeling[];
  disabled?: boolean;
  onPress: (feeling: Feeling) => void;
}

export function FeelingButtons({ feelings, disabled = false, onPress }: FeelingButtonsProps) {
  // While `disabled`, buttons keep the focus and still get clicks, so the click handler itself has
  // to refuse them. A feeling that isn't saved yet is inert, since a press would refer to a uuid
  // that the server may not know.
  return (
    <div className={styles.feelings}>
      {offered(feelings).map((feeling) => (
        <button
          key={feeling.uuid}
          type="button"
          className={styles.feeling}
          style={tint(feeling.colour)}
          // Not `disabled`, so that the button still has the focus after a failure.
          aria-disabled={disabled || undefined}
          inert={isUnsaved(feeling.uuid)}
          onClick={() => disabled || onPress(feeling)}
        >
          <AppIcon icon={feeling.icon} color={feeling.colour} size="lg" />
          <span className={shared.tinted}>{feeling.name}</span>
        </button>
      ))}
    </div>
  );
}
