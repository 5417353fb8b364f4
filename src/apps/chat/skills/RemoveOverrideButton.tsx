import { useMutation } from '@tanstack/react-query';
import { useLocation, useNavigate } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { removeSkillOverride, useSkillRefresh } from './client.ts';
import parts from './parts.module.css';
import { skillPath } from './records.ts';

interface RemoveOverrideButtonProps {
  name: string;
  disabled?: boolean;
  /** With false, nothing is removed. */
  beforeRemove?: () => Promise<boolean>;
  onRemoved?: () => void;
}

/** Goes back to the shipped text. */
export function RemoveOverrideButton({
  name,
  disabled = false,
  beforeRemove,
  onRemoved,
}: RemoveOverrideButtonProps) {
  const navigate = useNavigate();
  const { pathname } = useLocation();
  const refresh = useSkillRefresh();
  const remove = useMutation({
    mutationFn: async () => {
      if (beforeRemove && !(await beforeRemove())) return;
      await removeSkillOverride(name);
      await refresh(name);
      onRemoved?.();
      const hasStayed = window.location.pathname === pathname;
      if (hasStayed && pathname !== skillPath(name)) {
        navigate(skillPath(name), { replace: true });
      }
    },
  });
  return (
    <div>
      <Button
        variant="ghost"
        disabled={disabled}
        busy={remove.isPending}
        onClick={() => remove.mutate()}
      >
        Remove override
      </Button>
      {remove.isError && (
        <p role="alert" className={parts.failure}>
          Could not remove your override. Try again.
        </p>
      )}
    </div>
  );
}
