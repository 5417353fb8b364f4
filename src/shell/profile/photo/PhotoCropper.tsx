/*
 * Lets the user place a picture behind a circle by dragging, with the arrow keys or with a zoom
 * slider. The crop belongs to the parent: all three ways go through change, which clamps the new
 * crop to the picture's size and hands it to onChange. The picture is then drawn from the crop
 * that comes back as a prop. Only the start of a drag is kept here, in a ref, as it needs no
 * redraw.
 */
import { ImageMinus, ImagePlus } from 'lucide-react';
import { type KeyboardEvent, type PointerEvent, useId, useLayoutEffect, useRef } from 'react';
import { GestureSlider } from '#/ui/fields/GestureSlider.tsx';
import { fingerSurface } from '#/ui/gestures/fingerSurface.ts';
import { type Crop, clampCrop, largestZoom, pictureBox } from './crop.ts';
import styles from './PhotoCropper.module.css';
import { sizeOf } from './photoFile.ts';

interface PhotoCropperProps {
  picture: HTMLImageElement;
  crop: Crop;
  onChange: (crop: Crop) => void;
}

/**
 * Positions are counted in frame widths, as in move, so one key press asks for a shift of 2%: 6
 * pixels in a frame 300 pixels wide.
 */
const keyStep = 0.02;
const keyMoves: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-keyStep, 0],
  ArrowRight: [keyStep, 0],
  ArrowUp: [0, -keyStep],
  ArrowDown: [0, keyStep],
};

/** A picture that the user moves and zooms behind a circle. */
export function PhotoCropper({ picture, crop, onChange }: PhotoCropperProps) {
  const helpId = useId();
  const frame = useRef<HTMLDivElement>(null);
  // The pointer's position and the crop at the moment of the press; null while nothing is dragged.
  const drag = useRef<{ pointerX: number; pointerY: number; crop: Crop }>(null);
  // The merged crop is clamped as a whole, not just the part that changed, because zoom and
  // position together decide what lies in the circle.
  const change = (next: Partial<Crop>) =>
    onChange(clampCrop({ ...crop, ...next }, sizeOf(picture)));
  // A layout effect, to run before the dialog restores the focus lost with the file picker.
  useLayoutEffect(() => {
    fingerSurface(frame.current);
    // The frame can take the focus because of its tabIndex; the arrow keys then work without a
    // click first.
    frame.current?.focus();
  }, []);

  const press = (event: PointerEvent<HTMLDivElement>) => {
    // Without this check, a second finger would replace the starting point in the middle of a drag
    // and make the picture jump.
    if (event.button !== 0 || !event.isPrimary) return;
    // With the pointer captured, the frame still gets the move and release events when the pointer
    // is outside it, so a drag neither stops at the edge nor stays active after a release out
    // there.
    event.currentTarget.setPointerCapture(event.pointerId);
    drag.current = { pointerX: event.clientX, pointerY: event.clientY, crop };
  };
  const move = (event: PointerEvent<HTMLDivElement>) => {
    const start = drag.current;
    if (!start || !event.isPrimary) return;
    const { width } = event.currentTarget.getBoundingClientRect();
    // Counting from the start of the drag, not from the last event, keeps clamped movements from
    // adding up: when the pointer returns, so does the picture. In a frame 300 pixels wide, 60
    // pixels to the right add 0.2 to the starting x. Both directions are divided by the width, so
    // they share one unit.
    change({
      x: start.crop.x + (event.clientX - start.pointerX) / width,
      y: start.crop.y + (event.clientY - start.pointerY) / width,
    });
  };
  const release = () => {
    drag.current = null;
  };
  const moveByKey = (event: KeyboardEvent) => {
    const [x, y] = keyMoves[event.key] ?? [];
    // Other keys, such as Tab, have no entry and keep their usual effect. For the arrow keys, the
    // default is prevented so that they don't scroll as well.
    if (x === undefined || y === undefined) return;
    event.preventDefault();
    change({ x: crop.x + x, y: crop.y + y });
  };

  // The box is in shares of the frame, so 0.25 becomes 25% and the drawing fits a frame of any
  // size without measuring it.
  const box = pictureBox(crop, sizeOf(picture));
  const percent = (share: number) => `${share * 100}%`;
  return (
    <div className={styles.cropper}>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset is for form fields. */}
      <div
        ref={frame}
        role="group"
        aria-label="Photo position"
        aria-describedby={helpId}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys move the picture.
        tabIndex={0}
        className={styles.frame}
        onPointerDown={press}
        onPointerMove={move}
        onPointerUp={release}
        onPointerCancel={release}
        onKeyDown={moveByKey}
      >
        <img
          src={picture.src}
          alt=""
          draggable={false}
          style={{
            left: percent(box.left),
            top: percent(box.top),
            width: percent(box.width),
            height: percent(box.height),
          }}
        />
        <div className={styles.circle} />
      </div>
      <p id={helpId} className={styles.help}>
        Drag the photo, or use the arrow keys, to move it inside the circle.
      </p>
      <div className={styles.zoom}>
        <ImageMinus size={16} strokeWidth={1.75} aria-hidden="true" />
        <GestureSlider
          aria-label="Zoom"
          min={1}
          max={largestZoom}
          step={0.01}
          fallback={1}
          gesture={followSlider(crop.zoom, (zoom) => change({ zoom }))}
        />
        <ImagePlus size={20} strokeWidth={1.75} aria-hidden="true" />
      </div>
    </div>
  );
}

/** For a slider whose value applies at every movement. */
function followSlider(value: number, set: (value: number) => void) {
  // Since preview already sets the value, the other steps have nothing left to do; cancel does not
  // bring back an earlier value.
  const ignore = () => {};
  return { value, begin: ignore, preview: set, finish: set, blur: ignore, cancel: ignore };
}
