/*
 * Offers a button that deletes the user's override of a skill and then shows the skill's own page.
 * A caller with unsaved work can pass a step that runs first and may call the removal off.
 */
import { useNavigate } from 'react-router';
import { useFailureText } from '#/api/failureView.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { useRemoveSkillOverride } from './client.ts';
import parts from './parts.module.css';
import { skillPath } from './records.ts';

interface RemoveOverrideButtonProps {
  name: string;
  /** When it resolves to false, nothing is removed. */
  beforeRemove?: () => Promise<boolean>;
  onRemoved?: () => void;
}

/** Goes back to the shipped text. */
export function RemoveOverrideButton({ name, beforeRemove, onRemoved }: RemoveOverrideButtonProps) {
  const navigate = useNavigate();
  const remove = useRemoveSkillOverride(name);
  const leave = () => {
    onRemoved?.();
    // Skipped when the skill's page is already open. Otherwise the current history entry is
    // replaced, so Back does not return to a screen about the removed override.
    if (window.location.pathname !== skillPath(name)) navigate(skillPath(name), { replace: true });
  };
  const failure = useFailureText(remove, 'Could not remove your override. Try again.');
  const saveAndRemove = async () => {
    // Without beforeRemove the awaited value is undefined, which counts as consent; only false
    // stops the removal.
    if ((await beforeRemove?.()) ?? true) remove.mutate(undefined, leave);
  };
  return (
    <div>
      <Button variant="ghost" busy={remove} onClick={saveAndRemove}>
        Remove override
      </Button>
      {failure && (
        <p role="alert" className={parts.failure}>
          {failure}
        </p>
      )}
    </div>
  );
}
