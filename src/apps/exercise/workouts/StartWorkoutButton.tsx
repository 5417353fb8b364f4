/*
 * Draws one button that starts a workout, empty or from a routine, and opens its page by uuid when
 * the start succeeds. The start's own state drives the spinner and the error notice, while the
 * shared coming workout disables the button if another save of that kind is under way. When the
 * server refuses with a conflict, the uuid found in its message becomes a "Resume workout" link.
 */
import { Link, useNavigate } from 'react-router';
import { ApiError } from '#/api/ApiError.ts';
import { useFailureText } from '#/api/failureView.ts';
import { useIsBusy } from '#/api/waiting.ts';
import { Button, type ButtonProps } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { useComingWorkout, useStartWorkout } from '../client.ts';
import { type Workout, workoutPath } from '../records.ts';
import styles from './StartWorkoutButton.module.css';

interface StartWorkoutButtonProps extends Pick<ButtonProps, 'variant' | 'size'> {
  /** If omitted, the workout starts empty. */
  routineId?: string;
  label?: string;
}

/** Starts a workout and opens it. If another one is already running, it links to that instead. */
export function StartWorkoutButton({
  routineId,
  label = 'Start a workout',
  ...look
}: StartWorkoutButtonProps) {
  const navigate = useNavigate();
  const start = useStartWorkout();
  const open = ({ uuid }: Workout) => navigate(workoutPath(uuid));
  const failure = useFailureText(start, 'Could not start workout.');
  const running = runningWorkoutOf(start.error);
  const isStarting = useIsBusy(start);
  const coming = useComingWorkout();
  // A coming workout disables the button in any case, but the label changes only if that save is
  // paused and is not this button's own start.
  const isWaiting = coming?.state.isPaused && !isStarting;
  return (
    <div className={classes(styles.start, look.variant !== 'link' && styles.atEnd)}>
      <Button
        {...look}
        loading={isStarting}
        disabled={coming !== undefined && !isStarting}
        onClick={() => start.mutateAndOpen(routineId, open)}
      >
        {isWaiting ? 'Workout in progress' : label}
      </Button>
      {failure && (
        <Notice tone="error">
          {failure}
          {running && (
            <>
              {' '}
              <Link to={workoutPath(running)}>Resume workout</Link>
            </>
          )}
        </Notice>
      )}
    </div>
  );
}

/**
 * Only a 409 is searched, so other failures show the notice without a link. The pattern takes 8
 * hex digits, a dash and at least 27 more digits or dashes: 8 + 1 + 27 = 36, the length of a
 * written UUID. A missing detail or no match also gives undefined.
 */
function runningWorkoutOf(error: unknown): string | undefined {
  if (!(error instanceof ApiError) || error.status !== 409) return undefined;
  return error.detail?.match(/[\da-f]{8}-[\da-f-]{27,}/i)?.[0];
}
