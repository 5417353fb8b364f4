import { Settings2, SlidersHorizontal } from 'lucide-react';
import { useSearchParams } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import {
  addDays,
  dayTimeToDate,
  formatClockTime,
  formatDayLabel,
  toIsoDate,
} from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { dayOfParam, useSetDateParam } from '#/ui/frame/dateParam.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PeriodNav } from '#/ui/page/PeriodNav.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { appCrumbs } from '../../HealthDayFrame.tsx';
import { useDrawnDay, useFeelingsDay, useFeelingsReminders } from '../client.ts';
import shared from '../feelings.module.css';
import { LinkRow } from '../LinkRow.tsx';
import { LevelReadingSlider } from '../levels/LevelReadingSlider.tsx';
import { RightNowFeelings } from '../moments/RightNowFeelings.tsx';
import { feelingsPath, setupPath, whyPath } from '../paths.ts';
import { PinWidgetOffer } from '../phone/PinWidgetOffer.tsx';
import {
  type FeelingDay,
  type FeelingMoment,
  type FeelingsSetup,
  offered,
  type Reminder,
} from '../records.ts';
import { ReminderRows } from '../setup/ReminderRows.tsx';
import { tint } from '../tint.ts';
import { useDayAndSetup } from '../useDayAndSetup.ts';
import { DayOverall } from './DayOverall.tsx';
import { DayPicture } from './DayPicture.tsx';
import styles from './day.module.css';
import { OpenYesterday } from './OpenYesterday.tsx';

/** The first page of Feelings, showing one day at a time. */
export function FeelingsPage() {
  const now = useNow();
  const today = toIsoDate(now);
  const [search] = useSearchParams();
  const date = dayOfParam(search.get('date'), today);
  const setDate = useSetDateParam();
  const isToday = date === today;
  const known = useDayAndSetup(date);
  const reminders = useFeelingsReminders();
  const { data: yesterday, isFetched: knowsYesterday } = useFeelingsDay(addDays(today, -1));
  // Yesterday may be shown above today: if it loaded later, it would push today down.
  const knowsTop = !isToday || (knowsYesterday && reminders.isFetched);
  const read = { ...known, data: knowsTop ? known.data : undefined };
  const rows = reminders.data?.reminders;

  return (
    <PageFrame narrow breadcrumbs={[appCrumbs.health, { label: 'Feelings' }]}>
      {/* It stays while a day loads, so that keyboard users can page on. */}
      <PeriodNav
        label="Day"
        previous={{ label: 'Previous day', onClick: () => setDate(addDays(date, -1)) }}
        next={{ label: 'Next day', disabled: isToday, onClick: () => setDate(addDays(date, 1)) }}
      >
        {isToday ? 'Today' : formatDayLabel(date)}
      </PeriodNav>
      <Loaded read={read} loading="Loading feelings…" failed="Could not load feelings." canRetry>
        {({ day, setup }) => (
          <>
            {isToday && hasBegun(setup) && (
              <KeptRoom name="open yesterday" isWaiting={!reminders.data || !yesterday}>
                {reminders.data?.show_yesterday && yesterday && (
                  <OpenYesterday day={yesterday} now={now} />
                )}
              </KeptRoom>
            )}
            {isToday || day.state !== 'unknown' ? (
              <KeptDay key={date} day={day} setup={setup} now={now} />
            ) : (
              <p className={shared.quiet}>Nothing was kept for this day.</p>
            )}
            {isToday && (
              <ReminderRows rows={rows?.filter((row) => row.paused) ?? []} levels={setup.levels} />
            )}
            <div className={shared.rows}>
              <LinkRow
                to={setupPath}
                icon={<Settings2 size={18} aria-hidden="true" />}
                name="Feelings set-up"
                detail={setupSummary(setup, rows)}
              />
            </div>
            {reminders.isError && <ReadFailure>Could not load reminders.</ReadFailure>}
          </>
        )}
      </Loaded>
    </PageFrame>
  );
}

/** Its sliders remember what they sent, so use the day as its `key`. */
function KeptDay(props: { day: FeelingDay; setup: FeelingsSetup; now: number }) {
  const { setup, now } = props;
  const day = useDrawnDay(props.day, setup);
  const isToday = day.date === toIsoDate(now);
  return (
    <>
      <DayPicture day={day} now={now} />
      {isToday && (
        <>
          <RightNowFeelings feelings={setup.feelings} />
          <div className={shared.rows}>
            <LinkRow
              to={`${feelingsPath}/move`}
              icon={<SlidersHorizontal size={18} aria-hidden="true" />}
              name="Move a level"
            />
          </div>
          <PinWidgetOffer />
        </>
      )}
      {day.moments.length > 0 && (
        <section className={shared.rows} aria-label="Moments">
          {day.moments.map((moment) => (
            <MomentRow key={moment.uuid} moment={moment} date={day.date} />
          ))}
        </section>
      )}
      <DayOverall date={day.date} known={day.overall} />
      {day.once_a_day.map(({ level, value }) => (
        <LevelReadingSlider
          key={level.uuid}
          level={level}
          value={value}
          at={isToday ? undefined : dayTimeToDate(day.date, '23:59').toISOString()}
        />
      ))}
    </>
  );
}

function MomentRow({ moment, date }: { moment: FeelingMoment; date: string }) {
  const { feeling, tags, note } = moment;
  const why = [...tags.map(({ label }) => label), ...(note ? [note] : [])];
  return (
    <LinkRow
      to={whyPath(moment.uuid, date)}
      inert={isUnsaved(moment.uuid)}
      icon={<AppIcon icon={feeling.icon} color={feeling.colour} size="md" />}
      name={
        <>
          <span className={shared.tinted} style={tint(feeling.colour)}>
            {feeling.name}
          </span>{' '}
          <span className={styles.time}>
            {formatClockTime(moment.at)}
            {moment.arrived === 'later' && ', added later'}
          </span>
        </>
      }
      detail={why.join(' · ') || 'no why'}
    />
  );
}

/** Until there is a feeling or level, there is no yesterday to finish, and the set-up link comes first. */
const hasBegun = ({ feelings, levels }: FeelingsSetup) => feelings.length + levels.length > 0;

function setupSummary({ feelings, levels }: FeelingsSetup, reminders?: Reminder[]): string {
  const defined = `${offered(feelings).length} feelings, ${offered(levels).length} levels`;
  if (!reminders) return defined;
  const enabled = reminders.filter((row) => row.enabled).length;
  return `${defined}, ${enabled || 'no'} reminders`;
}
