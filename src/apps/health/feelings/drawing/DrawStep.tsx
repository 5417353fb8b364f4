/*
 * Lets the user draw on a canvas and then move on, skip or close. The draft, its undo and its save
 * state come from `useDrawDraft`, and the canvas hands changes back through `commit`. Both ways
 * out pass their callback to `leave` instead of calling it themselves.
 */
import { Undo2 } from 'lucide-react';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import type { FeelingDay, FeelingMoment, LevelPicture } from '../records.ts';
import { KeptLine, Step } from '../Step.tsx';
import { TryAgain } from '../TryAgain.tsx';
import { DrawCanvas } from './DrawCanvas.tsx';
import { useDrawDraft } from './useDrawDraft.ts';

interface DrawStepProps {
  day: FeelingDay;
  picture: LevelPicture;
  now: number;
  progress: { step: number; total: number };
  /** Only in a check-in. */
  moment?: FeelingMoment;
  onNext: () => void;
  onClose: () => void;
}

/** The step in which one level's day is drawn. It saves before it is left in any way. */
export function DrawStep({ day, picture, now, progress, moment, onNext, onClose }: DrawStepProps) {
  const drawing = useDrawDraft(day, picture);
  const { busy, save, leave } = drawing;

  // Any date other than today's is worded as yesterday, so the title only fits a day that is at
  // most one day back.
  const when = day.date === toIsoDate(now) ? 'today' : 'yesterday';
  const hasFailed = save.error !== null;
  // A failed save also locks the canvas, undo and the forward button. Closing stays possible then,
  // as `canClose` depends on `busy` alone.
  const isLocked = busy || hasFailed;
  // Step 3 of 3 gives "Done", step 2 of 3 "Next". Without changes the button reads "Skip" instead.
  const finish = progress.step === progress.total ? 'Done' : 'Next';
  return (
    <Step
      progress={progress}
      kept={moment && <KeptLine moment={moment} />}
      title={`How was your ${picture.level.name.toLowerCase()} ${when}?`}
      canClose={!busy}
      onClose={() => leave(onClose)}
      foot={
        <>
          <Button variant="ghost" disabled={!drawing.canUndo || isLocked} onClick={drawing.undo}>
            <Undo2 size={16} aria-hidden="true" />
            Undo
          </Button>
          <Button
            variant={drawing.changed ? 'primary' : 'ghost'}
            busy={busy}
            disabled={hasFailed}
            onClick={() => leave(onNext)}
          >
            {drawing.changed ? finish : 'Skip'}
          </Button>
        </>
      }
    >
      <DrawCanvas
        day={day}
        picture={picture}
        now={now}
        draft={drawing.draft}
        disabled={isLocked}
        onChange={drawing.commit}
      />
      <TryAgain saving={save} />
    </Step>
  );
}
