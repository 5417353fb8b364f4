/*
 * Shows which model answers a chat, and lets the user change it and the thinking level in a
 * popover, or a sheet on a narrow screen. The picker's own state is just whether it is open: the
 * choice belongs to the caller, who gets a complete `ModelChoice` from `onChange` and passes the
 * new one back in. Picking a model closes the picker at once, while a new thinking level does not
 * by itself. When `busy` begins, an open picker closes too.
 */
import { Check, ChevronDown } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { type ChatModel, type ModelChoice, thinkingLevels } from '#/api/chatModels.ts';
import { ProviderGlyph } from '#/ui/aiModels/ProviderGlyph.tsx';
import { Popover, type PopoverProps } from '#/ui/dialogs/Popover.tsx';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { capitalised } from '#/ui/kit/texts.ts';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import styles from './ModelPicker.module.css';
import { effectiveModel, modelDescription, shortModelLabel } from './records.ts';

interface ModelPickerProps {
  models: readonly ChatModel[];
  choice: ModelChoice;
  /**
   * While true, the models and thinking levels cannot be pressed.
   */
  busy: boolean;
  onChange: (choice: ModelChoice) => void;
  /** Then it has no button of its own, and opens at `anchor`. */
  initiallyOpen?: boolean;
  anchor?: PopoverProps['anchor'];
  /**
   * Called at each close, whether by a pick, by the popover itself or by `busy`.
   */
  onClose?: () => void;
}

const title = 'Model for this chat';

const thinkingOptions = thinkingLevels.map((value) => ({
  value,
  label: capitalised(value),
}));

export function ModelPicker({
  models,
  choice,
  busy,
  onChange,
  initiallyOpen = false,
  anchor,
  onClose,
}: ModelPickerProps) {
  const narrow = useNarrowScreen();
  // `initiallyOpen` counts only at mounting; changing it later neither opens nor closes the
  // picker.
  const [open, setOpen] = useState(initiallyOpen);
  const close = () => {
    setOpen(false);
    onClose?.();
  };
  // After a pick the picker is already closed when `busy` turns true, so the test of `open` keeps
  // `onClose` from being called twice.
  useWhenTurningTrue(busy, () => open && close());

  // This can differ from the requested model, when that one is disabled or gone. A change of the
  // thinking level sends the id of this model, so it also replaces a choice that is no longer
  // available.
  const current = effectiveModel(models, choice.model_id);
  // Also the case while the models are loading and the list is empty. The return must stay below
  // the hooks, since React needs the same hooks in each render.
  if (!current) return null;

  const trigger = (
    <Button
      variant="ghost"
      size="sm"
      className={styles.trigger}
      aria-label={`Model: ${current.label}`}
      // Unlike `disabled`, this keeps the focus that the closing picker has just restored.
      busy={busy}
    >
      <ProviderGlyph provider={current.provider} />
      <span className={styles.label}>{shortModelLabel(current.label)}</span>
      <ChevronDown size={14} aria-hidden="true" />
    </Button>
  );

  return (
    <Popover
      open={open}
      onOpenChange={(wish) => (wish ? setOpen(true) : close())}
      trigger={initiallyOpen ? undefined : trigger}
      anchor={anchor}
      title={title}
      description="Choose the model and thinking level for the next message."
      side="top"
      asSheet={narrow}
      className={styles.bubble}
    >
      <fieldset className={styles.models} aria-label={title} disabled={busy}>
        {models
          .filter((model) => model.enabled)
          .map((model) => (
            <ModelButton
              key={model.id}
              model={model}
              isCurrent={model === current}
              onClick={() => {
                // Both values are sent whichever one changed, so the thinking level outlives a
                // change of model.
                onChange({ model_id: model.id, thinking: choice.thinking });
                close();
              }}
            />
          ))}
      </fieldset>
      <div className={styles.thinking}>
        <span aria-hidden="true">Thinking</span>
        <ChoiceButtons
          label="Thinking level"
          hideLabel
          options={thinkingOptions}
          value={choice.thinking}
          disabled={busy}
          onChange={(thinking) => onChange({ model_id: current.id, thinking })}
        />
      </div>
    </Popover>
  );
}

interface ModelButtonProps {
  model: ChatModel;
  /**
   * Found by comparing objects, which works because `effectiveModel` returns an element of the
   * same `models` array.
   */
  isCurrent: boolean;
  onClick: () => void;
}

function ModelButton({ model, isCurrent, onClick }: ModelButtonProps) {
  return (
    <button type="button" className={styles.model} aria-pressed={isCurrent} onClick={onClick}>
      <ProviderGlyph provider={model.provider} size={20} />
      <span className={styles.words}>
        <span className={styles.name}>
          {model.label}{' '}
          {model.default && (
            <Badge variant="muted" size="sm">
              Default
            </Badge>
          )}
        </span>
        <span className={styles.description}>{modelDescription(model.provider_model)}</span>
      </span>
      {isCurrent && <Check className={styles.check} size={16} aria-hidden="true" />}
    </button>
  );
}

/**
 * Calls `act` once for each change from false to true. A flag that is true at mounting does not
 * count, so a picker that mounts while busy stays open.
 */
function useWhenTurningTrue(flag: boolean, act: () => void): void {
  const before = useRef(flag);
  // Gives the effect the `act` of the latest render, with the current `open`, without making it a
  // dependency that changes with each render.
  const actNow = useEffectEvent(act);
  useEffect(() => {
    // The comparison must come before the ref is updated, or a change would never be seen.
    if (flag && !before.current) actNow();
    before.current = flag;
  }, [flag]);
}
