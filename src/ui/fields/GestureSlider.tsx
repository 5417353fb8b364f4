import type { ComponentProps, CSSProperties, PointerEvent } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './GestureSlider.module.css';
import type { SliderGesture } from './useSliderGesture.ts';

export interface GestureSliderProps
  extends Omit<ComponentProps<'input'>, 'type' | 'value' | 'onChange' | 'onBlur'> {
  gesture: SliderGesture;
  /** Where an unset slider stands, without its knob. */
  fallback: number;
}

/** A slider for a `useSliderGesture`. Its style may set `--slider-color`. */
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
    // A disabled slider still hears of pointers, and a second finger moves nothing.
    if (event.button !== 0 || !event.isPrimary || slider.matches(':disabled')) return;
    slider.setPointerCapture(event.pointerId);
    gesture.begin();
    gesture.preview(slider.valueAsNumber);
  };
  const release = (event: PointerEvent<HTMLInputElement>) => {
    if (event.isPrimary) gesture.finish(event.currentTarget.valueAsNumber);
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
      onPointerUp={release}
      onPointerCancel={gesture.cancel}
      onBlur={gesture.blur}
    />
  );
}
