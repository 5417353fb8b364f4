/*
 * Leads through the optional steps after a feeling is kept: one per level, then tags, then a note,
 * then a drawing per level if the day can be drawn. The step number alone decides what is shown,
 * by index into a list of levels that is fixed at the start. One draft from useMomentDraft is
 * shared by the level, tag and note steps, so a failed save stays visible on the following
 * question and blocks going on until it is solved.
 */
import { useState } from 'react';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { endingField } from '#/ui/kit/endingField.ts';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import type { LevelReading } from '../../records.ts';
import { DrawStep } from '../drawing/DrawStep.tsx';
import { isDayDrawable } from '../drawing/drawGeometry.ts';
import styles from '../feelings.module.css';
import { wasText } from '../levels/hints.ts';
import { LevelSlider } from '../levels/LevelSlider.tsx';
import { TagPicker } from '../moments/TagPicker.tsx';
import type { KeptMoment } from '../moments/useKeptMoment.ts';
import { type MomentDrafting, useMomentDraft } from '../moments/useMomentDraft.ts';
import { type FeelingLevel, pictureOf, throughDayLevels } from '../records.ts';
import { KeptLine, Step } from '../Step.tsx';
import { TryAgain } from '../TryAgain.tsx';
import { stepCount } from './stepCount.ts';

/** The steps after the press, all of them optional. A value is saved as soon as it is set. */
export function CheckInSteps({
  moment,
  day,
  setup,
  onClose,
  ...given
}: KeptMoment & { onClose: () => void }) {
  // The clock goes on while the check-in is open, but the total below uses only the first value.
  const now = useNow();
  // Computed once, so that the steps don't change during the check-in.
  const [{ levels, previous, total }] = useState(() => {
    // With 2 levels on a drawable day the total is 2 + 3 + 2 = 7: step 1 is the feeling, 2 and 3
    // the levels, 4 the tags, 5 the note, 6 and 7 the drawings. If the day can't be drawn, the
    // total is 5.
    const asked = throughDayLevels(setup.levels);
    const count = stepCount(asked.length, isDayDrawable(day, now));
    return { levels: asked, previous: given.previous, total: count };
  });
  // Step 1 was choosing the feeling, in ChooseFeeling or on the phone, so this starts at 2.
  const [step, setStep] = useState(2);
  const drafting = useMomentDraft(moment);
  const { draft, save, creatingTag } = drafting;
  const progress = { step, total };
  const isLast = step === total;
  // The last step closes the check-in instead of counting past the total, which keeps the indexes
  // below in range.
  const next = isLast ? onClose : () => setStep(step + 1);

  // Drawings begin at step levels + 4. With 2 levels, step 6 gives index 0 and step 7 index 1; at
  // step 5 the index is -1, which reads as undefined, so the questions below are shown.
  const drawn = levels[step - levels.length - 4];
  if (drawn) {
    // A level without a picture for this day gets an empty one, so that it can still be drawn.
    const picture = pictureOf(day, drawn.uuid) ?? { level: drawn, dots: [], lines: [], joins: [] };
    return (
      <DrawStep
        key={step}
        day={day}
        picture={picture}
        now={now}
        progress={progress}
        moment={moment}
        onNext={next}
        onClose={onClose}
      />
    );
  }

  // Step 2 is index 0. Past the last level this is undefined, which leaves the tags and the note:
  // with 2 levels, steps 4 and 5.
  const level = levels[step - 2];
  const asksTags = step === levels.length + 2;
  const question = asksTags ? 'What is behind it?' : 'Anything to add?';
  // What is on its way needs no waiting for: if it fails, the next question says so, or else the shell.
  const hasFailed = save.error !== null;
  return (
    <Step
      progress={progress}
      kept={<KeptLine moment={moment} />}
      title={level ? `How is your ${level.name.toLowerCase()}?` : question}
      canClose={!hasFailed}
      onClose={onClose}
      foot={
        <>
          {!isLast && (
            <Button variant="ghost" disabled={hasFailed} {...endingField(next)}>
              Skip
            </Button>
          )}
          <Button key={String(isLast)} disabled={hasFailed} {...endingField(next)}>
            {isLast ? 'Done' : 'Next'}
          </Button>
        </>
      }
    >
      {level ? (
        <LevelQuestion
          key={level.uuid}
          level={level}
          at={moment.at}
          before={previous.get(level.uuid)}
          drafting={drafting}
        />
      ) : asksTags ? (
        <>
          <p className={styles.quiet}>Pick any that fit.</p>
          <TagPicker
            tags={setup.tags}
            selected={draft.tag_uuids}
            creating={creatingTag}
            onChange={drafting.setTags}
          />
        </>
      ) : (
        <>
          <p className={styles.quiet}>A few words, if you like.</p>
          <GrowingTextArea {...drafting.note} />
        </>
      )}
      <TryAgain saving={save} />
    </Step>
  );
}

interface LevelQuestionProps {
  level: FeelingLevel;
  /** The moment's instant. */
  at: string;
  /**
   * The reading from before this check-in, from the fixed list; undefined if the level had none.
   */
  before: LevelReading | undefined;
  drafting: MomentDrafting;
}

function LevelQuestion({ level, at, before, drafting }: LevelQuestionProps) {
  const { draft, save, setLevel } = drafting;
  // Undefined until the level is set for this moment. The check must be against undefined, as 0
  // could be a set value.
  const value = draft.levels[level.uuid];
  function hint(): string {
    if (value === undefined) {
      const left = before ? `As you left it at ${formatClockTime(before.started_at)}. ` : '';
      return `${left}Drag to change; it saves when you let go.`;
    }
    // The error and the pending state belong to the whole draft, not to this level alone, so they
    // are asked only after a value was set here.
    if (save.error) return 'Not saved yet. Try again.';
    if (save.isPending) return 'Saving…';
    return `Saved for ${formatClockTime(at)}${wasText(level, before)}`;
  }
  // The slider starts from the draft, then from the earlier reading, then from null. Showing the
  // earlier reading saves nothing: only onCommit does.
  return (
    <LevelSlider
      level={level}
      value={value ?? before?.details.value ?? null}
      hint={hint()}
      onCommit={(moved) => setLevel(level.uuid, moved)}
    />
  );
}
