/*
 * Offers the first step of a check-in: press a feeling to keep a new moment, or go on with today's
 * last one. Both ways end in onChosen with a moment's uuid, but only the first one saves. While
 * that save is busy, the feeling buttons and Close are disabled. The day and the set-up are read
 * together, as the progress total needs both.
 */
import { ChevronRight } from 'lucide-react';
import { formatClockTime, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import { isDayDrawable } from '../drawing/drawGeometry.ts';
import styles from '../feelings.module.css';
import { RowWords } from '../LinkRow.tsx';
import { FeelingButtons } from '../moments/FeelingButtons.tsx';
import { SetupOffer } from '../moments/RightNowFeelings.tsx';
import { useKeepFeeling } from '../moments/useKeepFeeling.ts';
import { type FeelingMoment, offered, throughDayLevels } from '../records.ts';
import { Step } from '../Step.tsx';
import { tint } from '../tint.ts';
import { useDayAndSetup } from '../useDayAndSetup.ts';
import { stepCount } from './stepCount.ts';

interface ChooseFeelingProps {
  onChosen: (momentUuid: string) => void;
  onClose: () => void;
}

/** The first step: a new feeling, or today's last one. */
export function ChooseFeeling({ onChosen, onClose }: ChooseFeelingProps) {
  const now = useNow();
  // Today by the running clock, so a page left open past midnight reads the new day.
  const read = useDayAndSetup(toIsoDate(now));
  // The hook gets onChosen, so the page can move on to the steps with the new moment's uuid.
  const { keep, busy, saving } = useKeepFeeling(onChosen);
  // Without any data the failure is shown here, with a Close button, as Step and its own Close are
  // not on screen then. If older data is there, the step is drawn from it despite the error.
  if (!read.data && read.isError)
    return <Failure action={{ label: 'Close', run: onClose }}>Could not load feelings.</Failure>;
  return (
    <Loaded read={read} loading="Loading feelings…" failed="Could not load feelings.">
      {({ day, setup }) => {
        // Sorts a copy, so the day that was read keeps its order. Instants are compared as numbers
        // rather than as text. An empty day gives undefined, and of two moments at the same
        // instant the one listed later wins.
        const last = day.moments.toSorted((a, b) => Date.parse(a.at) - Date.parse(b.at)).at(-1);
        // Must count as CheckInSteps does, or the total would jump after step 1. With 3 levels it
        // is 9 on a drawable day and otherwise 6.
        const total = stepCount(throughDayLevels(setup.levels).length, isDayDrawable(day, now));
        return (
          <Step
            progress={{ step: 1, total }}
            title="How do you feel?"
            canClose={!busy}
            onClose={onClose}
          >
            <p className={styles.quiet}>
              {last
                ? 'Add to your last one, or choose how you feel now.'
                : 'Choosing one keeps it. Everything after is optional.'}
            </p>
            {last && <LastMoment moment={last} onPress={() => onChosen(last.uuid)} />}
            {offered(setup.feelings).length > 0 ? (
              <FeelingButtons feelings={setup.feelings} disabled={busy} onPress={keep} />
            ) : (
              <SetupOffer />
            )}
            <HealthSaveFailure saving={saving} />
            <p className={styles.quiet}>Close keeps nothing yet</p>
          </Step>
        );
      }}
    </Loaded>
  );
}

/**
 * A button rather than a LinkRow, because it changes the page's state and not the address.
 */
function LastMoment({ moment, onPress }: { moment: FeelingMoment; onPress: () => void }) {
  const { icon, colour, name } = moment.feeling;
  return (
    <div className={styles.rows}>
      <button type="button" className={styles.row} onClick={onPress}>
        <RowWords
          icon={<AppIcon icon={icon} color={colour} size="lg" />}
          name={
            <span className={styles.tinted} style={tint(colour)}>
              {name} · {formatClockTime(moment.at)}
            </span>
          }
          detail="Add what is behind it"
        />
        <ChevronRight size={16} aria-hidden="true" />
      </button>
    </div>
  );
}
