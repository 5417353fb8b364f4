/*
 * Offers the feelings as buttons, keeps the pressed one and goes on to its check-in. If no feeling
 * is on offer, a link to the set-up takes their place.
 */
import { Link, useNavigate } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import styles from '../feelings.module.css';
import { checkInPath, setupPath } from '../paths.ts';
import { type Feeling, offered } from '../records.ts';
import { Section } from '../Section.tsx';
import { FeelingButtons } from './FeelingButtons.tsx';
import { useKeepFeeling } from './useKeepFeeling.ts';

interface RightNowFeelingsProps {
  feelings: readonly Feeling[];
  /**
   * False where the surroundings already have a title, as in the widget.
   */
  heading?: boolean;
}

/** A press saves the feeling at once, and opens the check-in. */
export function RightNowFeelings({ feelings, heading = true }: RightNowFeelingsProps) {
  const navigate = useNavigate();
  // `busy` is passed to the buttons, so that a second press is refused while the first is being
  // kept.
  const { keep, busy, saving } = useKeepFeeling((uuid) => navigate(checkInPath(uuid)));
  // A failed save shows below the buttons, which stay there for another try.
  const content = (
    <div className={styles.section}>
      {offered(feelings).length > 0 ? (
        <FeelingButtons feelings={feelings} disabled={busy} onPress={keep} />
      ) : (
        <SetupOffer />
      )}
      <HealthSaveFailure saving={saving} />
    </div>
  );
  return heading ? <Section title="Right now">{content}</Section> : content;
}

/**
 * Exported, so that other pages can make the same offer.
 */
export function SetupOffer() {
  return (
    <>
      <Button asChild size="sm" className={styles.start}>
        <Link to={setupPath}>Set up your feelings</Link>
      </Button>
      <p className={styles.quiet}>Ostrel can set them up in chat, or you can do it here.</p>
    </>
  );
}
