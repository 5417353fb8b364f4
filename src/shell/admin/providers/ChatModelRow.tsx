/*
 * Edits one chat model without keeping any state: each control reports a whole changed copy of the
 * model, and the parent passes the new one back. The controls also guard the default model, which
 * can be neither disabled nor removed, while a disabled model cannot be made the default. To drop
 * the default, another enabled model has to take its place first.
 */
import type { ChatModel } from '#/api/chatModels.ts';
import { ProviderGlyph } from '#/ui/aiModels/ProviderGlyph.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Switch } from '#/ui/kit/Switch.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import styles from './ChatModelRow.module.css';
import { ProviderModelSelect } from './ProviderModelSelect.tsx';

interface ChatModelRowProps {
  model: ChatModel;
  /**
   * Locks the switch, the radio button and the removal, but the two text fields stay open for
   * typing.
   */
  saving: boolean;
  /** The same for all rows, as only one of them is the default. */
  radioName: string;
  /**
   * The copy must keep its `id`, by which the parent finds the model to replace.
   */
  onChange: (changed: ChatModel) => void;
  onRemove: () => void;
}

export function ChatModelRow({ model, saving, radioName, onChange, onRemove }: ChatModelRowProps) {
  const { label, enabled } = model;
  // Serves both the change and the commit of the select. A commit of the value that the model
  // already has is dropped, so it does not count as an edit.
  const setModel = (provider_model: string) => {
    if (provider_model !== model.provider_model) onChange({ ...model, provider_model });
  };
  return (
    <li className={styles.row}>
      <div className={styles.fields}>
        <div className={styles.name}>
          <ProviderGlyph provider={model.provider} size={20} />
          <TextInput
            label="Shown as"
            aria-label={`Display label for ${label}`}
            maxLength={120}
            value={label}
            onChange={(text) => onChange({ ...model, label: text })}
          />
        </div>
        <ProviderModelSelect
          name="DeepSeek"
          value={model.provider_model}
          onChange={setModel}
          onCommit={setModel}
        />
      </div>
      <div className={styles.choices}>
        <span className={styles.choice}>
          <Switch
            label={`Enable ${label}`}
            checked={enabled}
            disabled={model.default || saving}
            onChange={(now) => onChange({ ...model, enabled: now })}
          />
          <span aria-hidden="true">Enabled</span>
        </span>
        <label className={styles.choice}>
          <input
            type="radio"
            name={radioName}
            aria-label={`Make ${label} default`}
            checked={model.default}
            disabled={!enabled || saving}
            onChange={() => onChange({ ...model, default: true })}
          />
          Default
        </label>
        <Button variant="ghost" size="sm" disabled={model.default || saving} onClick={onRemove}>
          Remove
        </Button>
      </div>
    </li>
  );
}
