import type { ComponentProps, CSSProperties, PointerEvent } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './GestureSlider.module.css';
import type { SliderGesture } from './useSliderGesture.ts';

export interface GestureSliderProps
  extends Omit<ComponentProps<'input'>, 'type' | 'value' | 'onChange' | 'onBlur'> {
  gesture: SliderGesture;
  /** The position of an unset slider, which has no knob. */
  fallback: number;
}

/** A slider for a `useSliderGesture`. The caller's style may set `--slider-color`. */
export function GestureSlider({
  gesture,
  fallback,
  min = 0,
  max = 100,
  className,
  style,
  ...rest
}: GestureSliderProps) {
  const value = gesture.value ?? fallback;
  const share = (value - Number(min)) / (Number(max) - Number(min));
  const filled = { '--filled': gesture.value === null ? 0 : share, ...style } as CSSProperties;

  const press = (event: PointerEvent<HTMLInputElement>) => {
    const slider = event.currentTarget;
    // A disabled slider still receives pointer events, and a second finger should be ignored.
    if (event.button !== 0 || !event.isPrimary || slider.matches(':disabled')) return;
    gesture.begin();
    gesture.preview(slider.valueAsNumber);
    // A slider follows the pointer beyond its edges on its own, and capturing the pointer would stop
    // that in Safari. But it may miss the release, so the window listens for it.
    const over = new AbortController();
    const letGo = ({ type, pointerId }: globalThis.PointerEvent) => {
      if (pointerId !== event.pointerId) return;
      over.abort();
      if (type === 'pointerup') gesture.finish(slider.valueAsNumber);
      else gesture.cancel();
    };
    window.addEventListener('pointerup', letGo, { signal: over.signal });
    window.addEventListener('pointercancel', letGo, { signal: over.signal });
  };

  return (
    <input
      aria-valuetext={gesture.value === null ? 'Not set' : undefined}
      {...rest}
      type="range"
      min={min}
      max={max}
      className={classes(styles.slider, className)}
      style={filled}
      data-unset={gesture.value === null || undefined}
      value={value}
      onChange={(event) => gesture.preview(event.target.valueAsNumber)}
      onPointerDown={press}
      onBlur={gesture.blur}
    />
  );
}
