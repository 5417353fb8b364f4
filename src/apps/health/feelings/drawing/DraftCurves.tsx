import { formatClockTime } from '#/ui/dates/dates.ts';
import chart from './chart.module.css';
import { draftHandles, type LevelDraft } from './levelDraft.ts';
import { curvePath, placesText, type Scales } from './monotonePath.ts';
import {
  byStart,
  cutPieces,
  groupRuns,
  holds,
  overlap,
  type Piece,
  type Point,
  pairsOf,
  spanOf,
} from './points.ts';

interface ShownPiece extends Piece {
  fresh: boolean;
}

/** A mouse user sees the runs that points form with the dots, others the pieces themselves. */
export function shownPieces(
  draft: LevelDraft,
  dots: readonly Point[],
  mouseMode: boolean,
): ShownPiece[] {
  const freshTimes = new Set(
    draft.pieces.flatMap(({ fresh, points }) => (fresh ? points.map(({ at }) => at) : [])),
  );
  const pieces: readonly ShownPiece[] = mouseMode
    ? groupRuns([...draftHandles(draft, dots), ...dots], draft).map((points) => ({
        points,
        fresh: points.some(({ at }) => freshTimes.has(at)),
      }))
    : draft.pieces;
  return pieces.filter(({ points }) => points.length > 1).sort(byStart);
}

interface DraftCurvesProps {
  pieces: readonly ShownPiece[];
  dots: readonly Point[];
  /** The stroke being drawn; whatever it would replace is faint. */
  stroke: readonly Point[] | null;
  scales: Scales;
}

export function DraftCurves({ pieces, dots, stroke, scales }: DraftCurvesProps) {
  const loneDots = dots
    .filter(({ at }) => !pieces.some(({ points }) => holds(spanOf(points), at)))
    .map((dot) => ({ points: [dot] }));
  const joins = pairsOf<Piece>([...pieces, ...loneDots].sort(byStart))
    .map(([one, next]) => [...one.points.slice(-1), ...next.points.slice(0, 1)])
    .filter((join) => spanOf(join).from < spanOf(join).to);
  const times = stroke?.map(({ at }) => at);
  const covered = times && { from: Math.min(...times), to: Math.max(...times) };
  const replaced = pieces.filter(({ points }) => covered && overlap(spanOf(points), covered));
  const staying = covered ? cutPieces(pieces, covered.from, covered.to) : pieces;

  return (
    <g pointerEvents="none">
      {joins.map((join) => (
        <polyline
          key={spanOf(join).from}
          points={placesText(join, scales)}
          strokeWidth={1.5}
          strokeDasharray="1 5"
          opacity={0.5}
        />
      ))}
      {replaced.map(({ points }) => (
        <path
          key={spanOf(points).from}
          d={curvePath(points, scales)}
          strokeWidth={2.5}
          opacity={0.14}
        />
      ))}
      {staying.map(({ points, fresh }) => (
        <path
          key={spanOf(points).from}
          d={curvePath(points, scales)}
          strokeWidth={fresh ? 3 : 2.5}
          opacity={fresh ? 1 : 0.38}
        />
      ))}
      {stroke && <polyline points={placesText(stroke, scales)} strokeWidth={3} />}
    </g>
  );
}

interface GhostProps {
  ghost: Point;
  draft: LevelDraft;
  dots: readonly Point[];
  scales: Scales;
}

/** A preview of what a click would add. */
export function Ghost({ ghost, draft, dots, scales }: GhostProps) {
  const runs = groupRuns([...draftHandles(draft, dots), ...dots, ghost], draft);
  const run = runs.find((points) => points.includes(ghost)) ?? [];
  const x = scales.x(ghost.at);
  const y = scales.y(ghost.value);
  return (
    <g opacity={0.65} pointerEvents="none">
      <path d={curvePath(run, scales)} strokeWidth={2} strokeDasharray="4 4" />
      <circle cx={x} cy={y} r={5} stroke="currentColor" strokeDasharray="2 3" />
      <text className={chart.name} x={x} y={y - 12} textAnchor="middle">
        {formatClockTime(ghost.at)}
      </text>
    </g>
  );
}
