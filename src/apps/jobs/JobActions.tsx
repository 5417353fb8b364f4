import {
  createContext,
  type ReactNode,
  useContext,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { Button, type ButtonProps } from '#/ui/kit/Button.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { type RoleAction, useRoleAction } from './client.ts';
import styles from './JobsPageFrame.module.css';

interface JobActions {
  run: (action: RoleAction) => void;
  runAsync: (action: RoleAction) => Promise<unknown>;
  pending: boolean;
  /** The last action, if it failed. */
  failed: RoleAction | undefined;
  setDialogOpen: (open: boolean) => void;
}

const failureText = 'Could not save the action.';

const JobActionsContext = createContext<JobActions | null>(null);

/** A single mutation for all actions that move a role, so that they never overlap. */
export function JobActionsProvider({ children }: { children: ReactNode }) {
  const { mutate: run, mutateAsync: runAsync, isPending: pending, ...write } = useRoleAction();
  useFailureText(write, failureText);
  const failed = write.isError ? write.variables : undefined;
  const [dialogOpen, setDialogOpen] = useState(false);
  const actions = useMemo(
    () => ({ run, runAsync, pending, failed, setDialogOpen }),
    [run, runAsync, pending, failed],
  );
  return (
    <JobActionsContext value={actions}>
      {children}
      {failed && !dialogOpen && (
        <div className={styles.failedAction}>
          <FailedAction />
        </div>
      )}
    </JobActionsContext>
  );
}

export function useJobActions(): JobActions {
  const actions = useContext(JobActionsContext);
  if (!actions) throw new Error('JobActions is required');
  return actions;
}

export function JobActionButton({ action, ...button }: ButtonProps & { action: RoleAction }) {
  const { run, pending } = useJobActions();
  return <Button {...button} busy={pending} onClick={() => run(action)} />;
}

/** Moves the failure notice from the page into a role's dialog, but only if it is about that role. */
export function FailedActionInDialog({ uuid }: { uuid: string }) {
  const { failed, setDialogOpen } = useJobActions();
  useLayoutEffect(() => {
    setDialogOpen(true);
    return () => setDialogOpen(false);
  }, [setDialogOpen]);
  return failed?.uuid === uuid && <FailedAction />;
}

function FailedAction() {
  const { failed, run } = useJobActions();
  if (!failed) return null;
  return <Failure action={{ label: 'Retry', run: () => run(failed) }}>{failureText}</Failure>;
}
