import { memo, useCallback, useMemo, useRef } from 'react';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { fingerSurface } from '#/ui/gestures/fingerSurface.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { useElementWidth } from '#/ui/kit/useWidth.ts';
import { feelingColour } from '../../feelingColour.ts';
import type { FeelingDay, LevelPicture } from '../records.ts';
import chart from './chart.module.css';
import { DraftCurves, Ghost, shownPieces } from './DraftCurves.tsx';
import styles from './DrawCanvas.module.css';
import { drawCanvasLayout, drawGeometry } from './drawGeometry.ts';
import { hourTicks, tickAnchor } from './hourTicks.ts';
import { draftHandles, type LevelDraft, pressedDots } from './levelDraft.ts';
import { MomentMarkers } from './MomentMarkers.tsx';
import type { Scales } from './monotonePath.ts';
import type { Point } from './points.ts';
import { hasFinePointer, useDrawCanvas } from './useDrawCanvas.ts';

interface DrawCanvasProps {
  day: FeelingDay;
  picture: LevelPicture;
  now: number;
  draft: LevelDraft;
  disabled: boolean;
  onChange: (draft: LevelDraft) => void;
}

const { height, left, top, bottom } = drawCanvasLayout;

/** An image to draw on. The handles are on top of it, since an image can't contain focusable elements. */
export function DrawCanvas({ day, picture, now, draft, disabled, onChange }: DrawCanvasProps) {
  const [measure, width] = useElementWidth();
  const surface = useCallback(
    (element: HTMLElement | null) => {
      fingerSurface(element);
      return measure(element);
    },
    [measure],
  );
  const geometry = useMemo(() => drawGeometry(day, now, width), [day, now, width]);
  const dots = useMemo(() => pressedDots(picture), [picture]);
  const canvas = useDrawCanvas({ draft, dots, geometry, disabled, onChange });
  const { shown, mouseMode, stroke, ghost } = canvas;
  const pieces = useMemo(() => shownPieces(shown, dots, mouseMode), [shown, dots, mouseMode]);
  // A moved handle is a new button, which has to get the focus.
  const movedTo = useRef<number>(undefined);
  const { level } = picture;
  const { x, y, right, start, end, today } = geometry;

  return (
    <div
      ref={surface}
      className={styles.canvas}
      style={{ color: feelingColour(level.colour) }}
      data-disabled={disabled || undefined}
      {...canvas.handlers}
    >
      <svg
        className={chart.chart}
        viewBox={`0 0 ${width} ${height}`}
        preserveAspectRatio="none"
        role="img"
        aria-label={`${level.name} ${today ? 'today' : 'yesterday'} so far. Draw to record how it went.`}
      >
        <rect
          className={styles.band}
          x={4}
          y={top}
          width={width - 8}
          height={bottom - top}
          rx={12}
        />
        <line
          className={chart.grid}
          x1={left}
          x2={right}
          y1={y(50)}
          y2={y(50)}
          strokeDasharray="2 5"
        />
        <g className={chart.word} textAnchor="end">
          <text x={right - 4} y={top + 18}>
            {level.high_word}
          </text>
          <text x={right - 4} y={bottom - 8}>
            {level.low_word}
          </text>
        </g>
        <DraftCurves pieces={pieces} dots={dots} stroke={stroke} scales={geometry} />
        {ghost && <Ghost ghost={ghost} draft={shown} dots={dots} scales={geometry} />}
        <PressedDots dots={dots} scales={geometry} />
        {pieces.length === 0 && !stroke && !ghost && (
          <text
            className={chart.word}
            x={width / 2}
            y={y(50) + 4}
            fontSize={14}
            textAnchor="middle"
          >
            {hasFinePointer() ? 'Click to add points' : 'Draw'}
          </text>
        )}
        <MomentMarkers moments={day.moments} x={x} bottom={bottom} />
        {hourTicks(start, end, today).map((tick) => (
          <text
            key={tick.at}
            className={chart.word}
            x={x(tick.at)}
            y={height - 6}
            textAnchor={tickAnchor(tick, start, end)}
          >
            {tick.label}
          </text>
        ))}
      </svg>
      <Button
        variant="ghost"
        size="sm"
        className={styles.add}
        disabled={disabled}
        onClick={() => {
          movedTo.current = canvas.addPoint();
        }}
      >
        Add a point
      </Button>
      {mouseMode &&
        draftHandles(shown, dots).map((handle) => (
          <button
            key={handle.at}
            ref={(button) => {
              if (!button || movedTo.current !== handle.at) return;
              movedTo.current = undefined;
              button.focus();
            }}
            type="button"
            className={styles.handle}
            style={{ left: x(handle.at), top: `${(y(handle.value) / height) * 100}%` }}
            data-handle={handle.at}
            aria-label={`${formatClockTime(handle.at)}, ${Math.round(handle.value)}`}
            disabled={disabled}
            onKeyDown={(event) => {
              const at = canvas.pressKey(event, handle);
              movedTo.current = at === handle.at ? undefined : at;
            }}
          />
        ))}
    </div>
  );
}

/** Memoized, so that a moving pen doesn't re-render it. */
const PressedDots = memo(function PressedDots({
  dots,
  scales: { x, y },
}: {
  dots: readonly Point[];
  scales: Scales;
}) {
  return dots.map(({ at, value }) => (
    <circle key={at} data-dot="" className={styles.dot} cx={x(at)} cy={y(value)} r={4.5} />
  ));
});
