/*
 * Shows the next release of each title within 90 days as a grid of posters. The calendar is read
 * from today on, reduced to one item per title and then cut to the number of tiles that fit the
 * widget's height.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { addDays, formatShortDateEnGb } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { useWidgetRows } from '#/ui/widgets/widgetContext.ts';
import { useCalendar } from '../client.ts';
import { Poster } from '../library/PosterCard.tsx';
import { type CalendarItem, firstReleasePerTitle, titlePath } from '../records.ts';
import styles from './UpcomingReleasesWidget.module.css';

const baseRows = 3;

export function UpcomingReleasesWidget({ app }: { app: AppEntry }) {
  // The device's local day, as in the widgets around it.
  const today = useToday();
  const {
    data = [],
    isPending,
    isLoadingError,
  } = useCalendar({ start: today, end: addDays(today, 90) });
  // Three rows hold 6 tiles, and each row more or less changes that by 2, so 5 rows hold 10.
  const tiles = 6 + 2 * (useWidgetRows(baseRows) - baseRows);
  // Cut only after the reduction, so that a series with many episodes can't push other titles out.
  const items = firstReleasePerTitle(data, today).slice(0, tiles);
  return (
    <WidgetCard app={app} loading={isPending} failed={isLoadingError}>
      {items.length > 0 ? (
        <ul className={styles.list}>
          {items.map((item) => (
            <UpcomingRow key={item.entry_id ?? item.title.name} item={item} />
          ))}
        </ul>
      ) : (
        <Text color="subtle" size="sm">
          Nothing coming out in the next 90 days.
        </Text>
      )}
    </WidgetCard>
  );
}

function UpcomingRow({ item: { entry_id, title, release } }: { item: CalendarItem }) {
  const { season, episode, date } = release;
  // Without an episode the line shows only the date, even if a season is known. Season 2 with
  // episode 5 gives "S2" and "E5".
  const number = episode === null ? [] : [season !== null && `S${season}`, `E${episode}`];
  return (
    <li>
      <Poster
        to={entry_id ? titlePath(entry_id) : '/watch/calendar'}
        title={title}
        line={dotted(...number, formatShortDateEnGb(date))}
      />
    </li>
  );
}
