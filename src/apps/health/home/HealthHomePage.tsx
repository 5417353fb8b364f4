/*
 * Lays out the Health start page for today: the watch's status, cards for heart rate and feelings,
 * the body card and a link to the trends. Two reads feed it. The day with its settings goes
 * through `Loaded`, which holds back the first two cards; the week's readings give the banner its
 * freshness. The body card and the link stand outside `Loaded`, so they do not wait for the day.
 */
import { ChevronRight } from 'lucide-react';
import { Link, useLocation } from 'react-router';
import { useToday } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { BodyCard } from '../body/BodyCard.tsx';
import { useHealthDay } from '../client.ts';
import { FeelingsHealthCard } from '../feelings/FeelingsHealthCard.tsx';
import { HealthTypeIcon } from '../HealthTypeIcon.tsx';
import { HeartRateCard } from '../readings/heart/HeartRateCard.tsx';
import { useDayAndSettings } from '../useDayAndSettings.ts';
import { useWatchFreshness } from '../watch/useWatchFreshness.ts';
import { WatchStatusBanner } from '../watch/WatchStatusBanner.tsx';
import styles from './HealthHomePage.module.css';

/** Today at a glance. */
export function HealthHomePage() {
  // Both reads take this same date, so the cards and the banner agree on which day it is.
  const today = useToday();
  const read = useDayAndSettings(useHealthDay(today));
  // A single failed read in `week` is enough for the message at the foot of the page, and the
  // cards stay in place beside it.
  const { freshness, week } = useWatchFreshness(today);
  return (
    <PageFrame instrument breadcrumbs={[{ label: 'Health' }]}>
      <WatchStatusBanner {...freshness} />
      <Loaded
        read={read}
        loading="Loading Health…"
        failed="Could not load Health. Try again."
        canRetry
        guess={useDeviceClass() === 'mobile' ? 432 : 234}
      >
        {({ day }) => (
          <div className={styles.cards}>
            <HeartRateCard day={day} />
            <FeelingsHealthCard />
          </div>
        )}
      </Loaded>
      <BodyCard />
      <TrendsLink />
      {week.some(({ isError }) => isError) && (
        <ReadFailure>Could not load recent readings.</ReadFailure>
      )}
    </PageFrame>
  );
}

function TrendsLink() {
  // The query string is carried along to Trends; a link with the path alone would drop it.
  const { search } = useLocation();
  return (
    <Link className={styles.trends} to={{ pathname: '/health/trends', search }}>
      <HealthTypeIcon type="trends" />
      <span className={styles.name}>Trends</span>
      <ChevronRight size={16} aria-hidden="true" />
    </Link>
  );
}
