import type { DrawingInput, LevelLine, LevelPicture } from '../records.ts';
import { fitToDots } from './fitToDots.ts';
import {
  byStart,
  clipPoints,
  cutPieces,
  distinctPoints,
  groupRuns,
  isSamePoint,
  minute,
  overlap,
  type Piece,
  type Point,
  readPoint,
  type Span,
  spanOf,
} from './points.ts';

/** The draft of one level's day. It is never modified: every change creates a new one. */
export interface LevelDraft {
  pieces: readonly DraftPiece[];
  /** A save replaces everything that is stored within these. */
  touched: readonly Span[];
  drawings: readonly { drawing: Drawing; order: number }[];
  revision: number;
}

export interface DraftPiece extends Piece {
  arrived: string;
  /** Created in this draft, with this `input`, at the revision `drawingOrder`. */
  fresh: boolean;
  input?: DrawingInput;
  drawingOrder?: number;
}

export interface Drawing {
  input: DrawingInput;
  samples: readonly (Point & { ms: number })[];
}

export function draftFromLines(lines: readonly LevelLine[]): LevelDraft {
  const pieces = lines.map(({ points, arrived }) => ({
    points: points.map(readPoint),
    arrived,
    fresh: false,
  }));
  return { pieces, touched: [], drawings: [], revision: 0 };
}

/** The values that the user set, which drawn curves pass through. */
export const pressedDots = ({ dots }: Pick<LevelPicture, 'dots'>): Point[] =>
  distinctPoints(
    dots
      .filter(({ details }) => details.arrived === 'pressed')
      .map(({ started_at, details }) => readPoint({ at: started_at, value: details.value })),
  );

/** The points that a mouse or the keyboard can move. */
export function draftHandles({ pieces }: LevelDraft, dots: readonly Point[]): Point[] {
  const dotTimes = new Set(dots.map(({ at }) => at));
  return distinctPoints(pieces.flatMap(({ points }) => points)).filter(
    ({ at }) => !dotTimes.has(at),
  );
}

export function addStroke(
  draft: LevelDraft,
  curve: readonly Point[],
  dots: readonly Point[],
  drawing: Drawing,
): LevelDraft {
  const from = spanOf(curve).from - 10 * minute;
  const to = spanOf(curve).to + 10 * minute;
  const piece = freshPiece(draft, fitToDots(curve, dots), drawing.input);
  return {
    pieces: [...cutPieces(draft.pieces, from, to), piece],
    touched: [...draft.touched, { from, to }],
    drawings: [...draft.drawings, { drawing, order: draft.revision }],
    revision: draft.revision + 1,
  };
}

/** The draft after points were added, moved or removed. Only the pieces that they affect are rebuilt. */
export function editByHandles(
  draft: LevelDraft,
  handles: readonly Point[],
  dots: readonly Point[],
): LevelDraft {
  const before = draftHandles(draft, dots);
  const changed = [...missingFrom(handles, before), ...missingFrom(before, handles)];
  if (changed.length === 0) return draft;

  const runs = groupRuns([...handles, ...dots], draft);
  const oldRuns = groupRuns([...before, ...dots], draft);
  const spans = [...draft.pieces.map(({ points }) => points), ...runs, ...oldRuns].map(spanOf);
  const affected = changed.map(({ at }) => ({ from: at, to: at }));
  // The loop also visits the spans that it adds.
  for (const reached of affected) {
    for (const span of spans) {
      const isKnown = affected.some(({ from, to }) => from === span.from && to === span.to);
      if (!isKnown && overlap(reached, span)) affected.push(span);
    }
  }

  const isAffected = (points: readonly Point[]) => overlapsAny(spanOf(points), affected);
  const pieceOf = (run: Point[]) =>
    draft.pieces.find(
      ({ points }) =>
        points.length === run.length && run.every((point, at) => isSamePoint(point, points[at])),
    ) ?? freshPiece(draft, run, 'mouse');
  return {
    ...draft,
    pieces: [
      ...draft.pieces.filter(({ points }) => !isAffected(points)),
      ...runs.filter(isAffected).map(pieceOf),
    ],
    touched: [...draft.touched, ...affected],
    revision: draft.revision + 1,
  };
}

/**
 * What a save has to delete and create, so that the server gets the draft where it was changed, and keeps
 * its own lines elsewhere. `known` are the lines that the draft started from.
 */
export function planStretchSave(
  draft: LevelDraft,
  stored: readonly LevelLine[],
  known = stored,
): { remove: LevelLine[]; save: DraftPiece[] } {
  const intervals = merged([
    ...draft.touched,
    ...known.map(spanOfLine).filter((span) => overlapsAny(span, draft.touched)),
  ]);
  const remove = stored.filter((line) => overlapsAny(spanOfLine(line), intervals));
  const remnants = intervals.reduce(
    (pieces, { from, to }) => cutPieces(pieces, from, to),
    draftFromLines(remove).pieces,
  );
  const clipped = draft.pieces
    .flatMap((piece) =>
      intervals.map(({ from, to }) => ({ ...piece, points: clipPoints(piece.points, from, to) })),
    )
    .filter(({ points }) => points.length > 1);
  return { remove, save: [...remnants, ...clipped].sort(byStart) };
}

/** The strokes, and each piece made with the mouse, in the order they were made. */
export function drawingsOf({ drawings, pieces }: LevelDraft): Drawing[] {
  const placed = pieces
    .filter(({ input, points }) => input === 'mouse' && points.length > 1)
    .map(({ points, drawingOrder = 0 }) => ({
      drawing: { input: 'mouse' as const, samples: points.map((point) => ({ ...point, ms: 0 })) },
      order: drawingOrder,
    }));
  return [...drawings, ...placed]
    .sort((one, other) => one.order - other.order)
    .map(({ drawing }) => drawing);
}

function freshPiece(draft: LevelDraft, points: readonly Point[], input: DrawingInput): DraftPiece {
  return { points, arrived: 'drawn', fresh: true, input, drawingOrder: draft.revision };
}

function merged(spans: Span[]): Span[] {
  const intervals: Span[] = [];
  for (const span of spans.sort((one, other) => one.from - other.from)) {
    const last = intervals.at(-1);
    if (last && span.from <= last.to) last.to = Math.max(last.to, span.to);
    else intervals.push({ ...span });
  }
  return intervals;
}

const spanOfLine = ({ points }: LevelLine) => spanOf(points.map(readPoint));
const overlapsAny = (span: Span, others: readonly Span[]) =>
  others.some((other) => overlap(span, other));
const missingFrom = (others: readonly Point[], points: readonly Point[]) =>
  points.filter((point) => !others.some((other) => isSamePoint(point, other)));
