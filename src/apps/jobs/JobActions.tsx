import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from 'react';
import { isHopeless } from '#/api/ApiError.ts';
import { useFailureText } from '#/api/failureView.ts';
import { Button, type ButtonProps } from '#/ui/kit/Button.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { StayingFailure } from '#/ui/page/StayingFailure.tsx';
import { type RoleAction, useIsMoved, useRoleAction } from './client.ts';

interface JobActions {
  run: (action: RoleAction) => void;
  runAndOpen: (action: RoleAction, open: () => void) => void;
  isMoved: ReturnType<typeof useIsMoved>;
  /** The last action, if it failed. */
  failed: RoleAction | undefined;
  /** Why it failed, with a button to try it again. */
  failure: ReactNode;
  setDialogOpen: (open: boolean) => void;
}

const JobActionsContext = createContext<JobActions | null>(null);

/** A single list for all actions that move a role, so that they never overlap. */
export function JobActionsProvider({ children }: { children: ReactNode }) {
  const action = useRoleAction();
  const isMoved = useIsMoved();
  const [dialogOpen, setDialogOpen] = useState(false);
  const reason = useFailureText(action, 'Could not save the action.');
  const retry = isHopeless(action.error) ? undefined : action.again;
  const failure = reason && (
    <Failure action={retry && { label: 'Retry', run: retry }}>{reason}</Failure>
  );
  const actions = {
    run: action.mutate,
    runAndOpen: action.mutateAndOpen,
    isMoved,
    failed: action.error ? action.variables : undefined,
    failure,
    setDialogOpen,
  };
  return (
    <JobActionsContext value={actions}>
      {children}
      {reason && !dialogOpen && (
        <StayingFailure onRetry={retry} onDismiss={action.reset}>
          {reason}
        </StayingFailure>
      )}
    </JobActionsContext>
  );
}

export function useJobActions(): JobActions {
  const actions = useContext(JobActionsContext);
  if (!actions) throw new Error('JobActions is required');
  return actions;
}

interface JobActionButtonProps extends ButtonProps {
  action: RoleAction;
  /** Opens what follows, for one who has waited for it. */
  open?: () => void;
}

/** It stays pressed until the screen shows what the server has made of the role, also without a network. */
export function JobActionButton({ action, open, ...button }: JobActionButtonProps) {
  const { run, runAndOpen, isMoved } = useJobActions();
  const press = () => (open ? runAndOpen(action, open) : run(action));
  return <Button {...button} aria-disabled={isMoved(action.role)} onClick={press} />;
}

/** Moves the failure notice from the page into a role's dialog, but only if it is about that role. */
export function FailedActionInDialog({ uuid }: { uuid: string }) {
  const { failed, failure, setDialogOpen } = useJobActions();
  useLayoutEffect(() => {
    setDialogOpen(true);
    return () => setDialogOpen(false);
  }, [setDialogOpen]);
  return failed?.role.uuid === uuid && failure;
}
