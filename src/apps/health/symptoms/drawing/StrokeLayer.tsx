/*
 * Draws the strokes in order as SVG, with erasers working as masks instead of painting over.
 * Pencil strokes collect in `drawn`; an eraser stroke adds a mask to `<defs>` and wraps what was
 * collected so far in a group that uses it. The result sits in one translucent group, with the
 * dashed outline of the earlier drawing on top. The shapes and masks are memoised, so strokes that
 * keep their identity and place aren't rendered again.
 */
import { memo, type ReactNode, useMemo } from 'react';
import { useDrawingId } from '../places/PlacePicture.tsx';
import styles from './DrawingCanvas.module.css';
import type { Stroke } from './records.ts';
import { pointText, side, strokeOutline } from './strokes.ts';

export interface StrokeLayerProps {
  strokes: readonly Stroke[];
  /** An earlier drawing, shown as its dashed outline. */
  first?: readonly Stroke[] | undefined;
}

export const pencilColour = 'var(--color-danger)';
/**
 * Set on the group around the whole drawing, so two crossing strokes look no darker where they
 * overlap.
 */
export const strokeOpacity = 0.55;

const spareGroups = 16;

/** A drawing, inside an `<svg>` of the drawing space. */
export const StrokeLayer = memo(function StrokeLayer({ strokes, first }: StrokeLayerProps) {
  const id = useDrawingId();
  // Tracing goes over a whole grid, so it is repeated only when `first` is another array.
  const outline = useMemo(() => strokeOutline(first ?? []), [first]);
  const masks: ReactNode[] = [];
  let drawn: ReactNode[] = [];
  for (const [index, stroke] of strokes.entries()) {
    if (stroke.tool === 'pencil') {
      drawn.push(<StrokeShape key={index} stroke={stroke} colour={pencilColour} />);
    } else {
      // It erases everything up to here; later strokes are outside its mask.
      masks.push(<EraserMask key={index} id={`${id}-${index}`} stroke={stroke} />);
      drawn = [
        <g key="erased" mask={`url(#${id}-${index})`}>
          {drawn}
        </g>,
      ];
    }
  }
  // Groups for the next erasers are prepared: adding one around them all would rebuild the drawing.
  for (let ready = masks.length % spareGroups; ready < spareGroups; ready++) {
    // Three erasers get 13 spare groups, so the nesting is 16 deep and stays so up to the 15th
    // eraser; the 16th makes it 32.
    drawn = [<g key="erased">{drawn}</g>];
  }
  return (
    <>
      <defs>{masks}</defs>
      <g opacity={strokeOpacity}>{drawn}</g>
      {outline && <path className={styles.outline} d={outline} />}
    </>
  );
});

const EraserMask = memo(function EraserMask({ id, stroke }: { id: string; stroke: Stroke }) {
  return (
    <mask id={id} maskUnits="userSpaceOnUse" x={0} y={0} width={side} height={side}>
      <rect width={side} height={side} fill="white" />
      <StrokeShape stroke={stroke} colour="black" />
    </mask>
  );
});

const StrokeShape = memo(function StrokeShape({
  stroke,
  colour,
}: {
  stroke: Stroke;
  colour: string;
}) {
  const { width, points } = stroke;
  // A polyline with one point has no segment to stroke, so a tap becomes a circle: width 0.04
  // gives a radius of 10.24.
  const dot = points.length === 1 && points[0];
  return dot ? (
    <circle cx={dot.x * side} cy={dot.y * side} r={(width * side) / 2} fill={colour} />
  ) : (
    <polyline
      className={styles.line}
      points={points.map(pointText).join(' ')}
      stroke={colour}
      strokeWidth={width * side}
    />
  );
});
