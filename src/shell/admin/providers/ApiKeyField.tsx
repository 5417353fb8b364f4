/*
 * Shows one API key with buttons to copy and reveal it. The key's value, visibility and problem
 * text live in the `apiKey` object from the parent; this component keeps only whether a read is
 * running and the feedback after copying. Both buttons go through `withKey`, which obtains the key
 * first and reports a failed read, while saving is left to `onCommit`.
 */
import { Check, Copy, Eye, EyeOff } from 'lucide-react';
import { type KeyboardEvent, useEffect, useId, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import forms from '#/ui/kit/forms.module.css';
import { IconButton, type IconButtonProps } from '#/ui/kit/IconButton.tsx';
import styles from './ApiKeyField.module.css';
import type { ProviderKey } from './useProviderKey.ts';

interface ApiKeyFieldProps {
  apiKey: ProviderKey;
  placeholder: string;
  disabled: boolean;
  /** Whether the server has a saved key that can be shown. */
  canReadStored: boolean;
  /**
   * May be called repeatedly for one value, for example by Enter and then by the blur, so it has
   * to cope with a value that is already being saved.
   */
  onCommit: () => void;
}

/** One API key: masked until shown, and saved when the field is left. */
export function ApiKeyField({
  apiKey,
  placeholder,
  disabled,
  canReadStored,
  onCommit,
}: ApiKeyFieldProps) {
  const id = useId();
  const { clipboard } = usePlatform();
  const [reading, setReading] = useState(false);
  // A count, not a flag, so that copying again restarts the two seconds. Copies at 0 s and 1.5 s
  // take it from 0 to 1 to 2; the second change clears the first timer, and "Copied" stays until
  // 3.5 s.
  const [copies, setCopies] = useState(0);
  const { value, shown, problem, setProblem } = apiKey;
  // A typed key can be copied or shown even if the server has none; with an empty field there must
  // be a stored one.
  const nothingToRead = disabled || (!value && !canReadStored);
  useSaveOnLeaving(onCommit);

  useEffect(() => {
    if (copies === 0) return;
    const timer = setTimeout(() => setCopies(0), 2000);
    return () => clearTimeout(timer);
  }, [copies]);

  // Gets the key, then passes it to `use`. An old problem is cleared first, both buttons stay busy
  // until `use` has finished, and an empty key ends it without calling `use`.
  const withKey = async (use: (key: string) => void | Promise<void>) => {
    setProblem('');
    setReading(true);
    try {
      const key = await apiKey.resolve();
      if (key) await use(key);
    } catch (failure) {
      setProblem(errorText(failure, 'Unable to read the saved API key.'));
    } finally {
      setReading(false);
    }
  };

  // Handles its own rejection, so that a clipboard failure does not reach the `catch` in
  // `withKey`, whose text is about reading the key.
  const copy = (key: string) =>
    clipboard.writeText(key).then(
      () => setCopies((count) => count + 1),
      () => setProblem('Unable to copy API key. Please try again.'),
    );

  const onKeyDown = ({ key, nativeEvent }: KeyboardEvent) => {
    // While an input method is composing, Enter accepts the suggested text and must not save.
    if (key === 'Enter' && !nativeEvent.isComposing) onCommit();
  };

  return (
    <div className={forms.fieldBox}>
      <label htmlFor={id}>API key</label>
      <span className={styles.row}>
        <input
          id={id}
          className={forms.textControl}
          type={shown ? 'text' : 'password'}
          // With "off", browsers may fill in the sign-in password, which would then be saved as the key.
          autoComplete="new-password"
          autoCapitalize="off"
          spellCheck={false}
          placeholder={placeholder}
          disabled={disabled}
          value={value}
          aria-describedby={problem ? `${id}-problem` : undefined}
          onChange={(event) => {
            apiKey.type(event.target.value);
            // The text in the field may now differ from what was copied, so the tick and "Copied"
            // go at once.
            setCopies(0);
          }}
          onBlur={onCommit}
          onKeyDown={onKeyDown}
        />
        <KeyButton
          label="Copy API key"
          disabled={nothingToRead}
          busy={reading}
          onClick={() => withKey(copy)}
        >
          {copies > 0 ? <Check size={16} /> : <Copy size={16} />}
        </KeyButton>
        <KeyButton
          label={shown ? 'Hide API key' : 'Show API key'}
          aria-pressed={shown}
          disabled={nothingToRead}
          busy={reading}
          onClick={() => (shown ? apiKey.setShown(false) : withKey(() => apiKey.setShown(true)))}
        >
          {shown ? <EyeOff size={16} /> : <Eye size={16} />}
        </KeyButton>
      </span>
      <span role="status" className={forms.fieldHint}>
        {copies > 0 && 'Copied'}
      </span>
      {problem && (
        <span id={`${id}-problem`} role="alert" className={forms.fieldError}>
          {problem}
        </span>
      )}
    </div>
  );
}

/** A press does not blur the field, which would save it. */
const KeyButton = (props: IconButtonProps) => (
  <IconButton {...props} onMouseDown={(event) => event.preventDefault()} />
);
