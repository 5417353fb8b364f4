/*
 * Offers a provider's known model ids in a drop-down, plus an entry that opens a text field for
 * any other id. The parent owns the value: picks and keystrokes go out through `onChange`, and
 * `onCommit` marks the moments when a value is ready to be saved. Locally it remembers just
 * whether the custom entry was picked and the last custom text, so switching to a listed model and
 * back restores what was typed.
 */
import { Select } from '@base-ui/react/select';
import { Check, ChevronDown } from 'lucide-react';
import { useState } from 'react';
import { ProviderGlyph } from '#/ui/aiModels/ProviderGlyph.tsx';
import { providerModelDescriptions } from '#/ui/aiModels/providerModelDescriptions.ts';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import menu from '#/ui/kit/Menu.module.css';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import styles from './ProviderModelSelect.module.css';

interface ProviderModelSelectProps {
  /** The provider's display name. */
  name: keyof typeof providerModelDescriptions;
  value: string;
  /** Called with the model at every change, including each character of a custom one. */
  onChange: (model: string) => void;
  /** Called with the model when it is chosen, or when the field for a custom one is left. */
  onCommit: (model: string) => void;
}

/**
 * Shares the value space of the drop-down with the model ids, so no listed id may equal it.
 * `choose` intercepts it, and it is not passed on to the parent.
 */
const custom = '__custom__';

/** A provider's known models, and a field for any other. */
export function ProviderModelSelect({ name, value, onChange, onCommit }: ProviderModelSelectProps) {
  const models = providerModelDescriptions[name];
  const isListed = models.some(({ id }) => id === value);
  const [wantsCustom, setWantsCustom] = useState(!isListed);
  const [customText, setCustomText] = useState(isListed ? '' : value);
  // Either reason is enough. While someone types a custom id that happens to match a listed one,
  // `wantsCustom` keeps the field from vanishing under the cursor; if the parent later supplies an
  // unlisted value, `!isListed` opens the field even though the initial state said otherwise.
  const isCustom = wantsCustom || !isListed;
  const glyph = <ProviderGlyph provider={name.toLowerCase()} />;

  const choose = (choice: string | null) => {
    // The select's callback type allows null, which names no model.
    if (choice === null) return;
    setWantsCustom(choice === custom);
    // Picking the custom entry changes the value but does not commit it, since the restored text
    // may be empty or unfinished. Leaving the field or pressing Enter commits it.
    if (choice === custom) return onChange(customText);
    onChange(choice);
    // The choice is passed directly because `value` still holds the previous model until the
    // parent draws again.
    onCommit(choice);
  };

  return (
    <>
      <Select.Root value={isCustom ? custom : value} onValueChange={choose}>
        <div className={forms.fieldBox}>
          <Select.Label>Model</Select.Label>
          <Select.Trigger className={classes(forms.textControl, styles.trigger)}>
            {glyph}
            <span>{isCustom ? 'Custom model…' : value}</span>
            <ChevronDown className={styles.chevron} size={16} aria-hidden="true" />
          </Select.Trigger>
        </div>
        <Select.Portal>
          <Select.Positioner
            className={menu.positioner}
            align="start"
            alignItemWithTrigger={false}
            sideOffset={4}
            collisionPadding={8}
          >
            <Select.Popup className={classes(menu.menu, styles.options)}>
              {models.map(({ id, description }) => (
                <Select.Item key={id} value={id} label={id} className={menu.item}>
                  {glyph}
                  <Select.ItemText className={styles.option}>
                    {id}
                    <span>{description}</span>
                  </Select.ItemText>
                  <Chosen />
                </Select.Item>
              ))}
              <Select.Item value={custom} className={menu.item}>
                {glyph}
                <Select.ItemText>Custom model…</Select.ItemText>
                <Chosen />
              </Select.Item>
            </Select.Popup>
          </Select.Positioner>
        </Select.Portal>
      </Select.Root>
      {isCustom && (
        <TextInput
          label="Custom model"
          placeholder="Enter a model id"
          {...(!value.trim() && { errorMessage: 'Enter a model id.' })}
          value={value}
          onChange={(text) => {
            // Kept apart from `value`, which is overwritten as soon as a listed model is picked.
            setCustomText(text);
            onChange(text);
          }}
          onBlur={() => onCommit(value)}
          onKeyDown={({ key, nativeEvent }) => {
            // Enter that ends an input method composition only confirms the characters, so it must
            // not commit. Enter followed by leaving the field commits the same value twice, which
            // the parent has to tolerate.
            if (key === 'Enter' && !nativeEvent.isComposing) onCommit(value);
          }}
        />
      )}
    </>
  );
}

function Chosen() {
  return (
    <Select.ItemIndicator className={menu.check}>
      <Check size={16} aria-hidden="true" />
    </Select.ItemIndicator>
  );
}
