import { useNavigate } from 'react-router';
import { addDays, formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import { classes } from '#/ui/kit/classes.ts';
import { useElementWidth } from '#/ui/kit/useWidth.ts';
import { feelingColour } from '../../feelingColour.ts';
import chart from '../drawing/chart.module.css';
import { tickAnchor } from '../drawing/hourTicks.ts';
import { MomentMarkers } from '../drawing/MomentMarkers.tsx';
import { curvePath, placesText, type Scales } from '../drawing/monotonePath.ts';
import { distinctPoints, holds, readPoint, spanOf } from '../drawing/points.ts';
import shared from '../feelings.module.css';
import { drawPath } from '../paths.ts';
import type { FeelingDay, LevelPicture } from '../records.ts';
import styles from './day.module.css';
import {
  countsText,
  nameWithin,
  type PictureGeometry,
  pictureGeometry,
  pictureLayout,
  pictureTicks,
  spreadLabels,
} from './pictureGeometry.ts';

const { height, left, top, bottom } = pictureLayout;

/** A chart of a day's levels and moments. Pressing it opens the drawing while there is a level to draw. */
export function DayPicture({ day, now }: { day: FeelingDay; now: number }) {
  const navigate = useNavigate();
  const [measure, width] = useElementWidth();
  const geometry = pictureGeometry(day, now, width);
  const { today, start, end, right, x, y } = geometry;
  const present = Math.max(start, now);
  const openTitle = today ? 'Today so far' : 'Yesterday';
  const isRecent = today || day.date === addDays(toIsoDate(now), -1);

  return (
    <div className={classes(shared.section, shared.card, styles.picture)}>
      <div className={shared.head}>
        <h2 className={shared.title}>{isRecent ? openTitle : formatDayLabel(day.date)}</h2>
        <p className={shared.quiet}>{countsText(day.counts)}</p>
      </div>
      <div ref={measure}>
        <svg
          className={chart.chart}
          height={height}
          viewBox={`0 0 ${width} ${height}`}
          role="img"
          aria-label="Feelings and levels through the day"
        >
          {[0, 50, 100].map((value) => (
            <line
              key={value}
              className={chart.grid}
              x1={left}
              x2={right}
              y1={y(value)}
              y2={y(value)}
              strokeDasharray={value === 50 ? '2 5' : undefined}
            />
          ))}
          {today && now < end && (
            <line
              className={styles.now}
              x1={x(present)}
              x2={x(present)}
              y1={top - 6}
              y2={bottom}
              strokeDasharray="2 3"
              opacity={0.55}
            />
          )}
          <MomentMarkers moments={day.moments} x={x} bottom={bottom} />
          {day.levels.map((picture) => (
            <LevelMarks key={picture.level.uuid} picture={picture} scales={geometry} />
          ))}
          <LevelNames pictures={day.levels} geometry={geometry} />
          {pictureTicks(start, end, today ? present : null, width).map((tick) => (
            <text
              key={tick.at}
              className={chart.word}
              x={x(tick.at)}
              y={216}
              textAnchor={tickAnchor(tick, start, end)}
            >
              {tick.label}
            </text>
          ))}
        </svg>
      </div>
      {day.open && day.levels.length > 0 && (
        <button
          type="button"
          className={styles.redraw}
          aria-label={`${openTitle}. Press to redraw the day`}
          onClick={() => navigate(drawPath(day.date))}
        />
      )}
    </div>
  );
}

function LevelMarks({ picture, scales }: { picture: LevelPicture; scales: Scales }) {
  const { lines, dots } = pointsOf(picture);
  return (
    <g style={{ color: feelingColour(picture.level.colour) }}>
      {picture.joins.map((join) => (
        <polyline
          key={join[0]?.at}
          points={placesText(join.map(readPoint), scales)}
          strokeWidth={2}
          strokeDasharray="2 5"
        />
      ))}
      {lines.map(({ uuid, points }) => (
        <path key={uuid} d={curvePath(points, scales)} strokeWidth={2.5} />
      ))}
      {dots
        .filter(({ at }) => !lines.some(({ points }) => holds(spanOf(points), at)))
        .map(({ uuid, at, value }) => (
          <circle key={uuid} cx={scales.x(at)} cy={scales.y(value)} r={4} fill="currentColor" />
        ))}
    </g>
  );
}

/** Shows each level's name at its last point. */
function LevelNames({
  pictures,
  geometry,
}: {
  pictures: LevelPicture[];
  geometry: PictureGeometry;
}) {
  const { x, y, right } = geometry;
  const labels = pictures.flatMap((picture) => {
    const { lines, dots } = pointsOf(picture);
    const places = distinctPoints([...lines.flatMap(({ points }) => points), ...dots]);
    const last = places.at(-1);
    if (!last) return [];
    const isOnTheRight = x(last.at) > right / 2;
    // A line that comes down to the point would cross a name above it.
    const isBelow = isOnTheRight && (places.at(-2)?.value ?? 0) > last.value;
    return {
      level: picture.level,
      x: Math.min(right, x(last.at) + 4),
      y: y(last.value) + (isBelow ? 18 : -9),
      isOnTheRight,
    };
  });
  return spreadLabels(labels).map(({ level, isOnTheRight, ...place }) => (
    <text
      key={level.uuid}
      className={chart.name}
      style={{ color: feelingColour(level.colour) }}
      textAnchor={isOnTheRight ? 'end' : 'start'}
      {...place}
    >
      {nameWithin(isOnTheRight ? place.x : right - place.x, level.name)}
    </text>
  ));
}

const pointsOf = ({ lines, dots }: LevelPicture) => ({
  lines: lines.map(({ uuid, points }) => ({ uuid, points: distinctPoints(points.map(readPoint)) })),
  dots: dots.map(({ uuid, started_at, details }) => ({
    uuid,
    at: Date.parse(started_at),
    value: details.value,
  })),
});
