/*
 * Turns pointer and key events on a canvas into new level drafts, which are handed to `onChange`.
 * A press opens a gesture, moves extend it through `follow`, and the release closes it and
 * commits; a cancelled gesture is dropped without a change. Finger and pen samples become a curve,
 * while mouse and keys rebuild the draft from its list of handles in `edited`. The running gesture
 * lives in a ref, so handlers see it at once without a render; the state beside it is only what
 * has to be painted.
 */
import { type KeyboardEvent, type PointerEvent, useRef, useState } from 'react';
import type { DrawingInput } from '../records.ts';
import { type DrawGeometry, drawCanvasLayout, timeStep } from './drawGeometry.ts';
import {
  addStroke,
  type Drawing,
  draftHandles,
  editByHandles,
  type LevelDraft,
} from './levelDraft.ts';
import { clamp, distinctPoints, type Point, pairsOf, valueAt } from './points.ts';
import { strokeToCurve } from './strokeToCurve.ts';

interface DrawCanvasOptions {
  draft: LevelDraft;
  dots: readonly Point[];
  geometry: DrawGeometry;
  disabled: boolean;
  onChange: (draft: LevelDraft) => void;
}

/**
 * One press from down to up. `follow` changes it in place, so what is painted has to be copied to
 * state with a setter.
 */
interface Gesture extends Drawing {
  pointerId: number;
  /** The handle that the mouse was pressed on. */
  handle: Point | undefined;
  down: { x: number; y: number; time: number };
  dragged: boolean;
  /**
   * The draft at the time of the press. Previews and the commit are both built on it, so each move
   * replaces the one before instead of adding to it.
   */
  draft: LevelDraft;
}

type CanvasEvent = PointerEvent<HTMLElement>;

const keyMoves: Record<string, Point | undefined> = {
  ArrowLeft: { at: -timeStep, value: 0 },
  ArrowRight: { at: timeStep, value: 0 },
  ArrowUp: { at: 0, value: 5 },
  ArrowDown: { at: 0, value: -5 },
};

export const hasFinePointer = () => matchMedia('(hover: hover) and (pointer: fine)').matches;

/**
 * The gestures of the canvas: a finger or pen draws strokes; a mouse and the keyboard place, move
 * and remove points. A handle has its instant as `data-handle`, a pressed dot has `data-dot`.
 */
export function useDrawCanvas({ draft, dots, geometry, disabled, onChange }: DrawCanvasOptions) {
  // React calls the function once for the first guess by device; later presses and mouse hovers
  // set the mode by what is really used.
  const [mouseMode, setMouseMode] = useState(hasFinePointer);
  const [stroke, setStroke] = useState<readonly Point[] | null>(null);
  const [preview, setPreview] = useState<LevelDraft | null>(null);
  const [ghost, setGhost] = useState<Point | null>(null);
  const gesture = useRef<Gesture>(null);

  // `from` alone removes a handle, `to` alone adds one, and both together move it. Without `from`
  // the filter compares with undefined, which equals no instant, so the other handles all stay.
  const edited = (base: LevelDraft, from: Point | undefined, to: Point | undefined) => {
    const others = draftHandles(base, dots).filter(({ at }) => at !== from?.at);
    return editByHandles(base, to ? [...others, to] : others, dots);
  };

  function placeOf({ currentTarget, target, clientX, clientY }: CanvasEvent) {
    const box = currentTarget.getBoundingClientRect();
    // The element can be shown at another size than the geometry's, so pixels are scaled: 150 px
    // into a box 300 px wide, with a geometry width of 600, gives x = 300.
    const x = ((clientX - box.left) / box.width) * geometry.width;
    const y = ((clientY - box.top) / box.height) * drawCanvasLayout.height;
    // Reads what lies under the pointer. Once the pointer is captured, events have the canvas
    // itself as target, so the handle is looked up at the press and kept in the gesture.
    const { handle, dot } = (target as HTMLElement | SVGElement).dataset;
    return {
      exact: geometry.sample(x, y, false),
      snapped: geometry.sample(x, y, true),
      inBand: y >= drawCanvasLayout.top && y <= drawCanvasLayout.bottom,
      handleAt: handle === undefined ? undefined : Number(handle),
      onDot: dot !== undefined,
    };
  }

  /** Adds a move or the release to the current gesture. */
  function follow(running: Gesture, event: CanvasEvent) {
    const { exact, snapped } = placeOf(event);
    const { down, samples } = running;
    if (running.input === 'mouse') {
      // Measured in screen pixels from the press, and it stays true once set. A shift of 3 and 2
      // px (3.6) still counts as a click; 3 and 3 px (4.2) is a drag, even if the mouse comes
      // back.
      running.dragged ||= Math.hypot(event.clientX - down.x, event.clientY - down.y) >= 4;
    } else {
      // Time within a stroke never runs backwards: if the last sample has 120 ms and this event
      // works out at 118, it is stored as 120.
      const ms = Math.max(Math.round(event.timeStamp - down.time), samples.at(-1)?.ms ?? 0);
      // A new array each time, because React skips a state update that gets the same reference.
      running.samples = [...samples, { ...exact, ms }];
    }
    return snapped;
  }

  function end(event: CanvasEvent) {
    // The end of another pointer, such as a second finger, must not close the running gesture.
    if (gesture.current?.pointerId !== event.pointerId) return;
    gesture.current = null;
    setStroke(null);
    setPreview(null);
  }

  const handlers = {
    onPointerDown(event: CanvasEvent) {
      // One gesture at a time: further fingers are ignored until the first is lifted. Button 0 is
      // the main mouse button, and also the contact of a finger or pen.
      if (disabled || event.button !== 0 || gesture.current) return;
      const input = inputOf(event);
      const isMouse = input === 'mouse';
      const { exact, inBand, handleAt, onDot } = placeOf(event);
      setMouseMode(isMouse);
      // The mode is already switched here, even if the press starts nothing. A mouse can't place a
      // point on a dot, but a finger or pen may begin its stroke there.
      if (!inBand || (isMouse && onDot)) return;
      // Without the capture, a mouse released outside the canvas would leave the gesture open, and
      // the check at the top would then refuse each later press.
      event.currentTarget.setPointerCapture(event.pointerId);
      gesture.current = {
        pointerId: event.pointerId,
        input,
        handle: draftHandles(draft, dots).find(({ at }) => isMouse && at === handleAt),
        down: { x: event.clientX, y: event.clientY, time: event.timeStamp },
        dragged: false,
        samples: [{ ...exact, ms: 0 }],
        draft,
      };
      setGhost(null);
      if (!isMouse) setStroke(gesture.current.samples);
    },
    onPointerMove(event: CanvasEvent) {
      const running = gesture.current;
      if (!running) {
        if (event.pointerType !== 'mouse') return;
        const { snapped, inBand, handleAt, onDot } = placeOf(event);
        setMouseMode(true);
        // The ghost shows only where a press would add a point.
        setGhost(inBand && !disabled && !onDot && handleAt === undefined ? snapped : null);
      } else if (running.pointerId === event.pointerId) {
        const snapped = follow(running, event);
        if (running.input !== 'mouse') setStroke(running.samples);
        else if (running.handle && running.dragged) {
          // Only a dragged handle has a preview. A press on an empty place adds its point at the
          // release, wherever the mouse is by then.
          setPreview(edited(running.draft, running.handle, snapped));
        }
      }
    },
    onPointerUp(event: CanvasEvent) {
      const running = gesture.current;
      if (running?.pointerId !== event.pointerId) return;
      const snapped = follow(running, event);
      const { input, samples, handle, dragged } = running;
      end(event);
      if (input === 'mouse') {
        // Three outcomes: a handle released without a drag is removed, a dragged one moves to the
        // snapped place, and a press beside the handles adds a point.
        onChange(edited(running.draft, handle, handle && !dragged ? undefined : snapped));
        return;
      }
      const curve = strokeToCurve(samples, geometry.start, geometry.end);
      // A stroke that gives no curve leaves the draft as it was.
      if (curve) onChange(addStroke(running.draft, curve, dots, { input, samples }));
    },
    onPointerCancel: end,
    onPointerLeave: () => setGhost(null),
  };

  /** Returns the instant that the handle has moved to, if it has. */
  function pressKey(event: KeyboardEvent, handle: Point): number | undefined {
    const move = keyMoves[event.key];
    // Other keys return before `preventDefault`, so Tab and the like keep their usual effect.
    if (disabled || !(move || event.key === 'Delete' || event.key === 'Backspace')) return;
    event.preventDefault();
    // Undefined for Delete and Backspace, which makes `edited` remove the handle.
    const moved = move && {
      at: clamp(handle.at + move.at, geometry.start, geometry.end),
      value: clamp(handle.value + move.value),
    };
    onChange(edited(draft, handle, moved));
    return moved?.at;
  }

  /** For the keyboard, which can't point: adds a point in the widest gap, and returns its instant. */
  function addPoint(): number | undefined {
    const points = distinctPoints([...draftHandles(draft, dots), ...dots]);
    // Start and end count as edges, so without points the whole range is one gap. The sort is
    // stable: of equal gaps the first is taken.
    const [widest] = pairsOf([geometry.start, ...points.map(({ at }) => at), geometry.end])
      .map(([from, to]) => ({ middle: (from + to) / 2, length: to - from }))
      .sort((one, other) => other.length - one.length);
    // A gap of two steps or more keeps the rounded middle off both edges. With a step of 10, the
    // gap from 40 to 65 has its middle at 52.5, which rounds to 50.
    if (!widest || widest.length < 2 * timeStep) return;
    const at = Math.round(widest.middle / timeStep) * timeStep;
    setMouseMode(true);
    // The new point takes the value that the points already have at that instant, so that the line
    // keeps its course; 50 stands in where there is none.
    onChange(edited(draft, undefined, { at, value: valueAt(points, at) ?? 50 }));
    return at;
  }

  return { shown: preview ?? draft, mouseMode, stroke, ghost, handlers, pressKey, addPoint };
}

/**
 * Each pointer type other than pen and mouse is treated as a finger.
 */
function inputOf({ pointerType }: CanvasEvent): DrawingInput {
  return pointerType === 'pen' || pointerType === 'mouse' ? pointerType : 'touch';
}
