import { type RefCallback, useCallback, useEffect, useState } from 'react';
import { useStableCallback } from '#/platform/useStableCallback.ts';

/** In milliseconds: whoever has not pressed for so long looks before the next press. */
export const rest = 2000;

const presses = ['pointerdown', 'keydown'];

/**
 * Keeps a value as it was when the user began to press in an element, or in a menu that opened there, until
 * no press has followed for two seconds: what it places stays where it is, and the next press hits what it was
 * meant for. `area` is a `ref` for that element.
 */
export function useAtRest<Value>(value: Value): { atRest: Value; area: RefCallback<HTMLElement> } {
  const [held, setHeld] = useState<{ value: Value }>();
  const hold = useStableCallback(() => setHeld(held ?? { value }));
  const area = useCallback(
    (element: HTMLElement | null) => {
      let timer: ReturnType<typeof setTimeout>;
      const release = () => setHeld(undefined);
      const press = ({ target }: Event) => {
        if (!element || !(target instanceof Element) || !isPressIn(element, target)) return;
        hold();
        clearTimeout(timer);
        timer = setTimeout(release, rest);
      };
      // Not `click`: React misses the change of a checkbox that is drawn again meanwhile.
      for (const type of presses) document.addEventListener(type, press, true);
      return () => {
        for (const type of presses) document.removeEventListener(type, press, true);
        clearTimeout(timer);
        release();
      };
    },
    [hold],
  );
  return { atRest: held ? held.value : value, area };
}

/** The same for presses anywhere on the page. */
export function useAtRestOnPage<Value>(value: Value): Value {
  const { atRest, area } = useAtRest(value);
  useEffect(() => area(document.body) ?? undefined, [area]);
  return atRest;
}

const isPressIn = (area: Element, target: Element) =>
  area.contains(target) ||
  (target.closest('[role=menu]') !== null &&
    area.querySelector('[aria-haspopup][aria-expanded=true]') !== null);
