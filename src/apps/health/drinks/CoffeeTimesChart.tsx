/*
 * Draws coffee times as dots, with the days below each other and the time of day running from left
 * to right. The minutes of all coffees are collected first, because the earliest one decides where
 * the common axis begins. `xOf` then places both the grid lines and the dots, so they can't drift
 * apart. The same times are also put into words for the drawing's label.
 */
import { minuteOfDay } from '#/ui/dates/clock.ts';
import { formatClockTime, formatDayLabel } from '#/ui/dates/dates.ts';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import drawing from '../Drawing.module.css';
import { DayRow, Drawing } from '../Drawing.tsx';
import { hourText, multiplesOf } from '../figures.ts';
import type { FourteenDays } from './DrinkHistoryPage.tsx';

const rowHeight = 23;

/** One row per day, one dot per coffee. */
export function CoffeeTimesChart({
  days,
  zone,
  selected,
  onSelect,
}: FourteenDays & { zone: string }) {
  const width = useDeviceClass() === 'mobile' ? 340 : 640;
  // The rows' total height plus a margin; the hour labels go below it. Fourteen days give 14 × 23
  // + 10 = 332.
  const bottom = days.length * rowHeight + 10;
  const minutes = days.flatMap((day) => day.coffee_at).map((at) => minuteOfDay(at, zone));
  // The axis begins at 6:00, or at the three-hour mark at or before an earlier coffee: 4:30 is
  // minute 270, which rounds down to 180, or 3:00. The 360 also keeps `Math.min` from giving
  // Infinity when there are no coffees.
  const start = Math.floor(Math.min(360, ...minutes) / 180) * 180;
  // Maps `start` to 66, which leaves room for the day labels, and midnight to 6 short of the right
  // edge. At width 640 with a start of 360, noon lands at 66 + 360 / 1080 × 568, about 255.
  const xOf = (minute: number) => 66 + ((minute - start) / (1440 - start)) * (width - 72);
  const spoken = days.map(({ date, coffee_at }) => {
    const times = coffee_at.map((at) => formatClockTime(at, zone));
    return `${formatDayLabel(date)}: ${times.join(', ') || 'none'}`;
  });
  return (
    <Drawing
      width={width}
      height={bottom + 24}
      role="group"
      label={`When you had coffee over fourteen days. ${spoken.join('; ')}`}
    >
      {multiplesOf(180, start, 1440).map((minute) => (
        <g key={minute}>
          <path className={drawing.grid} d={`M${xOf(minute)} 4V${bottom}`} />
          <text x={xOf(minute)} y={bottom + 20} textAnchor={minute === 1440 ? 'end' : 'middle'}>
            {hourText(minute / 60)}
          </text>
        </g>
      ))}
      {days.map(({ date, coffee_at }, row) => {
        const label = formatDayLabel(date);
        // The first row is centred on 18 and reaches from 6.5 to 29.5, where the next begins, so
        // the rows leave no gap between them.
        const middle = 18 + row * rowHeight;
        const isMarked = date === selected || row === days.length - 1;
        return (
          <DayRow
            key={date}
            date={date}
            y={middle - rowHeight / 2}
            height={rowHeight}
            selected={date === selected}
            onSelect={onSelect}
          >
            <text y={middle + 4} className={isMarked ? drawing.marked : undefined}>
              {label.slice(0, -4)}
            </text>
            {coffee_at.map((at, cup) => (
              <circle
                // biome-ignore lint/suspicious/noArrayIndexKey: two coffees may have the same time.
                key={cup}
                cx={xOf(minuteOfDay(at, zone))}
                cy={middle}
                r={4}
                fill={colorTokens.warning}
                opacity={isMarked ? 1 : 0.7}
              >
                <title>{`${label} · ${formatClockTime(at, zone)}`}</title>
              </circle>
            ))}
          </DayRow>
        );
      })}
    </Drawing>
  );
}
