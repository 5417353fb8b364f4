/*
 * Draws a provider's API key field, a note on whether keys can be stored and, once a key is saved,
 * a way to remove it. The field's own state lives in `useProviderKey`, while saves and removals go
 * through the `saving` object handed in by the parent. Both pass along the callback from
 * `afterSave()`, which empties the field unless it was edited in between. Removal takes two
 * clicks, because `RemoveKey` first swaps its button for a question.
 */
import { useState } from 'react';
import type { AiAdminSettings, AiKeyName } from '#/api/aiAdmin.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { takeFocus } from '#/ui/kit/whenDrawn.ts';
import type { useSaveAiSettings } from '../client.ts';
import { ApiKeyField } from './ApiKeyField.tsx';
import styles from './providers.module.css';
import { useProviderKey } from './useProviderKey.ts';

interface ProviderKeySettingsProps {
  /** The provider's display name. */
  name: string;
  provider: AiKeyName;
  settings: AiAdminSettings;
  saving: ReturnType<typeof useSaveAiSettings>;
}

/** A provider's API key: replaced by typing, shown or copied on demand, removed after confirmation. */
export function ProviderKeySettings({
  name,
  provider,
  settings,
  saving,
}: ProviderKeySettingsProps) {
  const apiKey = useProviderKey(provider);
  const isStored = settings[`${provider}_stored_key`];
  const isUnreadable = settings[`${provider}_stored_key_unreadable`];
  const { can_store_key: canStore } = settings;
  // `as const` keeps the literal type, so with `mojeek` this is exactly `remove_mojeek_api_key`
  // and can index `saving.variables` as well as form the change.
  const removal = `remove_${provider}_api_key` as const;

  const saveTyped = () => {
    // `replacement` is undefined for blank text and for text equal to the loaded key, so leaving
    // an untouched or merely revealed field sends nothing.
    if (apiKey.replacement)
      saving.save({ [`${provider}_api_key`]: apiKey.replacement }, apiKey.afterSave());
  };

  return (
    <div className={styles.group}>
      {isUnreadable && (
        <Notice tone="error">
          The saved API key cannot be read. Replace it, remove it, or restore the server encryption
          key.
        </Notice>
      )}
      <ApiKeyField
        apiKey={apiKey}
        placeholder={
          isStored
            ? '•'.repeat(16)
            : settings[`${provider}_configured`]
              ? 'Using the server key'
              : `Enter your ${name} API key`
        }
        disabled={!canStore}
        canReadStored={canStore && isStored && !isUnreadable}
        onCommit={saveTyped}
      />
      <p className={styles.keyNote} role={canStore ? undefined : 'status'}>
        {canStore
          ? 'Saved keys are encrypted at rest. Leave the field unchanged to keep the current key.'
          : 'The server needs an encryption key before API keys can be saved.'}
      </p>
      {isStored && (
        <RemoveKey
          onRemove={() => saving.save({ [removal]: true }, apiKey.afterSave())}
          // "Retry" would remove it after all.
          onCancel={() => saving.variables?.[removal] && saving.reset()}
        />
      )}
    </div>
  );
}

function RemoveKey({ onRemove, onCancel }: Record<'onRemove' | 'onCancel', () => void>) {
  // Undefined until the question is first opened. Both undefined and 'answered' show the button,
  // but only 'answered' makes it take the focus, so the page does not lose its focus to this
  // button on the first draw.
  const [question, setQuestion] = useState<'open' | 'answered'>();
  const cancel = () => {
    // The parent resets `saving` only if its last change was this removal, so cancelling leaves
    // the status of any other save alone.
    onCancel();
    setQuestion('answered');
  };
  if (question !== 'open') {
    return (
      <Button
        ref={question && takeFocus}
        variant="ghost"
        size="sm"
        className={styles.alone}
        onClick={() => setQuestion('open')}
      >
        Remove saved key
      </Button>
    );
  }
  // The focus goes to Cancel rather than Remove, so a second press of Enter does not delete the
  // key.
  return (
    <div className={styles.question}>
      <span>Remove the saved key? The server key is used if configured.</span>
      {/* The question goes with the key. */}
      <Button variant="danger" size="sm" onClick={onRemove}>
        Remove
      </Button>
      <Button ref={takeFocus} variant="ghost" size="sm" onClick={cancel}>
        Cancel
      </Button>
    </div>
  );
}
