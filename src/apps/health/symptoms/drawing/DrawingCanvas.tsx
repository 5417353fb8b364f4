/*
 * Shows the picture of a body place with its strokes on top and, when onChange is given, lays a
 * drawing surface over both. The surface follows one pointer at a time: its positions become
 * points between 0 and 1, the growing line is written straight to the DOM, and on lifting the
 * finished stroke goes up through onChange with the full list. The new stroke becomes part of the
 * drawing once the parent passes that list back as strokes.
 */
import { type PointerEvent, useRef } from 'react';
import { fingerSurface } from '#/ui/gestures/fingerSurface.ts';
import { classes } from '#/ui/kit/classes.ts';
import type { BodyPlace } from '../places/bodyPlaces.ts';
import { PlacePicture, useDrawingId } from '../places/PlacePicture.tsx';
import styles from './DrawingCanvas.module.css';
import {
  mostStrokePoints,
  mostStrokes,
  type Stroke,
  type StrokePoint,
  strokeWidths,
} from './records.ts';
import { pencilColour, StrokeLayer, type StrokeLayerProps, strokeOpacity } from './StrokeLayer.tsx';
import { finishedPoints, pointText, side } from './strokes.ts';

export interface DrawingCanvasProps extends StrokeLayerProps {
  place: BodyPlace;
  /** Called with the whole list after each stroke. Without it, the drawing is read-only. */
  onChange?: (strokes: Stroke[]) => void;
  tool?: Stroke['tool'];
  disabled?: boolean;
}

export function DrawingCanvas(props: DrawingCanvasProps) {
  const { place, strokes, first, onChange, tool = 'pencil', disabled = false } = props;
  return (
    <div className={classes(styles.canvas, onChange && styles.editable)}>
      <PlacePicture faint place={place} />
      <svg viewBox="0 0 512 512" role="img" aria-label={`${place.name} drawing`}>
        <StrokeLayer strokes={strokes} first={first} />
      </svg>
      {onChange && (
        <NewStroke
          place={place}
          tool={tool}
          disabled={disabled || strokes.length >= mostStrokes}
          onDrawn={(stroke) => onChange([...strokes, stroke])}
        />
      )}
    </div>
  );
}

interface NewStrokeProps {
  place: BodyPlace;
  tool: Stroke['tool'];
  disabled: boolean;
  onDrawn: (stroke: Stroke) => void;
}

/**
 * The stroke being drawn, in a layer of its own and without React, so that a move re-renders nothing
 * else. For the same reason, an eraser paints the bare picture over the drawing until it is lifted.
 */
function NewStroke({ place, tool, disabled, onDrawn }: NewStrokeProps) {
  const barePicture = useDrawingId();
  const line = useRef<SVGPathElement>(null);
  const drawing = useRef<{ pointerId: number; stroke: Stroke; path: string }>(undefined);
  const drawnBy = ({ pointerId }: PointerEvent) =>
    drawing.current?.pointerId === pointerId ? drawing.current : undefined;

  const begin = (event: PointerEvent<SVGSVGElement>) => {
    // A second finger or a secondary button is ignored while a stroke is under way. Since disabled
    // is checked only here, a stroke that has already begun can still be finished.
    if (disabled || event.button !== 0 || drawing.current) return;
    // Capture keeps move and up events coming after the pointer leaves the surface, so a stroke
    // doesn't hang at the edge. Such positions lie outside the box, which is why pointOf clamps
    // them.
    event.currentTarget.setPointerCapture(event.pointerId);
    const point = pointOf(event);
    const stroke = { tool, width: strokeWidths[tool], points: [point] };
    // The zero-length h0 gives the path a segment before the first move; a bare M would paint
    // nothing.
    drawing.current = { pointerId: event.pointerId, stroke, path: `M${pointText(point)}h0` };
    line.current?.setAttribute('d', drawing.current.path);
  };
  const extend = (event: PointerEvent<SVGSVGElement>) => {
    const own = drawnBy(event);
    // One place stays free for the point that finish appends: moves fill the list up to
    // mostStrokePoints - 1, and the lift brings it to mostStrokePoints at most.
    if (!own || own.stroke.points.length >= mostStrokePoints - 1) return;
    const point = pointOf(event);
    own.stroke.points.push(point);
    own.path += `L${pointText(point)}`;
    line.current?.setAttribute('d', own.path);
  };
  // A cancelled pointer comes straight here, so its stroke disappears without reaching onDrawn.
  const drop = (event: PointerEvent) => {
    if (!drawnBy(event)) return;
    drawing.current = undefined;
    line.current?.removeAttribute('d');
  };
  const finish = (event: PointerEvent<SVGSVGElement>) => {
    // Taken before drop, which clears the ref.
    const stroke = drawnBy(event)?.stroke;
    drop(event);
    if (stroke) onDrawn({ ...stroke, points: finishedPoints([...stroke.points, pointOf(event)]) });
  };

  // Only one branch below calls this per render, so a single ref is enough. The path gets no d
  // prop, so a re-render leaves the d set by the pointer handlers alone.
  const newLine = (colour: string, opacity: number) => (
    <path
      ref={line}
      className={styles.line}
      stroke={colour}
      strokeOpacity={opacity}
      strokeWidth={strokeWidths[tool] * side}
    />
  );
  return (
    <svg
      ref={fingerSurface}
      viewBox="0 0 512 512"
      className={styles.surface}
      aria-hidden="true"
      onPointerDown={begin}
      onPointerMove={extend}
      onPointerUp={finish}
      onPointerCancel={drop}
    >
      {tool === 'pencil' ? (
        newLine(pencilColour, strokeOpacity)
      ) : (
        <>
          <pattern id={barePicture} patternUnits="userSpaceOnUse" width={side} height={side}>
            <rect className={styles.ground} width={side} height={side} />
            <PlacePicture faint place={place} />
          </pattern>
          {/* Through a mask: a line inside this pattern would repaint the picture at every move. */}
          <mask id={`${barePicture}-line`}>{newLine('white', 1)}</mask>
          <rect
            width={side}
            height={side}
            fill={`url(#${barePicture})`}
            mask={`url(#${barePicture}-line)`}
          />
        </>
      )}
    </svg>
  );
}

/**
 * With a surface 400 wide starting at 100, clientX 300 gives x 0.5, while clientX 80 gives -0.05
 * and is clamped to 0.
 */
function pointOf({ currentTarget, clientX, clientY }: PointerEvent<Element>): StrokePoint {
  const { left, top, width, height } = currentTarget.getBoundingClientRect();
  const inside = (share: number) => Math.min(1, Math.max(0, share));
  return { x: inside((clientX - left) / width), y: inside((clientY - top) / height) };
}
