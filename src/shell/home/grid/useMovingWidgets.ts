import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { DeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { type PlacedWidget, placedWidgetKey } from '../dashboards.ts';
import { floatingCopy, layOver } from './floatingCopy.ts';
import { followPress } from './followPress.ts';
import { columnSpan, gridGap } from './gridRules.ts';
import type { GridPreview } from './WidgetGrid.tsx';
import { WidgetMove } from './WidgetMove.ts';

interface MovingWidgetsOptions {
  grid: HTMLElement;
  widgets: readonly PlacedWidget[];
  device: DeviceClass;
  nameOf: (placed: PlacedWidget) => string;
  onStart: () => void;
  onPreview: (preview: GridPreview) => void;
  onReorder: (keys: string[]) => void;
}

interface HeldWidget {
  /** The list at the time when the widget was picked up. */
  widgets: readonly PlacedWidget[];
  name: string;
  element: HTMLElement;
  /** Follows the pointer through its style alone, so that React only renders changes of the grid. */
  copy: HTMLElement;
  move: WidgetMove;
  /** Whether the keyboard moves it, and not the pointer. */
  byKeys: boolean;
}

interface MovingWidgets {
  /** The key of the widget being moved. */
  heldKey: string | null;
  /** The live region for screen readers. */
  said: RefObject<HTMLParagraphElement | null>;
}

/** Lets the user move the widgets of a grid with pointer, touch and keyboard. */
export function useMovingWidgets(options: MovingWidgetsOptions): MovingWidgets {
  const { grid, widgets, device, nameOf, onStart, onPreview, onReorder } = options;
  const [heldKey, setHeldKey] = useState<string | null>(null);
  const held = useRef<HeldWidget | null>(null);
  const endPress = useRef<(() => void) | null>(null);
  const said = useRef<HTMLParagraphElement>(null);
  const say = (text: string) => {
    if (said.current) said.current.textContent = text;
  };

  const pickUp = (element: HTMLElement, byKeys: boolean) => {
    const elements = [...grid.querySelectorAll<HTMLElement>('[data-widget]')];
    const keys = widgets.map(placedWidgetKey);
    const from = keys.indexOf(element.dataset.widget ?? '');
    const placed = widgets[from];
    if (!placed) return;
    const sizes = widgets.map(({ w }, index) => ({
      columns: columnSpan(w, device),
      height: (elements[index]?.offsetHeight ?? 0) + gridGap,
    }));
    const move = new WidgetMove({ keys, sizes, from, gridWidth: grid.clientWidth });
    const name = nameOf(placed);
    held.current = { widgets, name, element, copy: floatingCopy(element), move, byKeys };
    say(`Picked up ${name}.`);
    setHeldKey(placedWidgetKey(placed));
    onStart();
  };

  const showMove = ({ name, move }: HeldWidget) => {
    if (move.spot) say(`${name} at ${move.position()}.`);
    onPreview({ order: move.order() });
  };

  const stepTo = (arrow: string) => {
    const widget = held.current;
    if (!widget?.move.step(arrow)) return;
    flushSync(() => showMove(widget));
    widget.element.scrollIntoView({ block: 'nearest' });
    layOver(widget.copy, widget.element);
  };

  const letGo = (dropped: boolean) => {
    if (!held.current) return;
    const { name, copy, move } = held.current;
    held.current = null;
    copy.remove();
    setHeldKey(null);
    if (!dropped || !move.spot) {
      say('Move cancelled.');
      onPreview({});
      return;
    }
    say(`Dropped ${name} at ${move.position()}.`);
    // The preview stays visible until the list itself has the new order.
    if (move.hasMoved()) onReorder(move.order());
  };

  const press = useEffectEvent((event: PointerEvent) => {
    const surface = moveSurfaceAt(event);
    const element = surface?.closest<HTMLElement>('[data-widget]');
    if (!surface || !element || held.current || !event.isPrimary || event.button !== 0) return;
    endPress.current?.();
    endPress.current = followPress(event, surface, {
      onHold: () => pickUp(element, false),
      onMove: (inWindow, onPage) => {
        if (!held.current) return;
        held.current.copy.style.translate = `${inWindow.x}px ${inWindow.y}px`;
        if (held.current.move.hold(onPage)) showMove(held.current);
      },
      onLetGo: letGo,
    });
  });

  const pressKey = useEffectEvent((event: KeyboardEvent) => {
    const element = moveSurfaceAt(event)?.closest<HTMLElement>('[data-widget]');
    if (!element || held.current?.byKeys === false) return;
    // A held key counts once.
    if (event.repeat && ['Space', 'Enter'].includes(event.code)) return event.preventDefault();
    if (!held.current) {
      if (event.code !== 'Space') return;
      endPress.current?.();
      pickUp(element, true);
    } else if (event.code.startsWith('Arrow')) stepTo(event.code);
    else if (event.code === 'Escape') letGo(false);
    else if (['Space', 'Enter', 'Tab'].includes(event.code)) letGo(true);
    else return;
    event.preventDefault();
  });

  const cancelKeys = useEffectEvent(() => {
    if (held.current?.byKeys) letGo(false);
  });

  const followPage = useEffectEvent(() => {
    if (held.current?.byKeys) layOver(held.current.copy, held.current.element);
  });

  const cancelOnChange = useEffectEvent((shown: readonly PlacedWidget[]) => {
    if (!held.current || held.current.widgets === shown) return;
    endPress.current?.();
    letGo(false);
  });

  // A failed save may undo changes that were visible when the widget was picked up.
  useEffect(() => cancelOnChange(widgets), [widgets]);

  useEffect(() => {
    const over = new AbortController();
    const { signal } = over;
    // Keeps the page from scrolling during a drag. The listener must exist before the touch begins.
    const keepPage = (event: TouchEvent) => {
      if (held.current && event.cancelable) event.preventDefault();
    };
    grid.addEventListener('pointerdown', press, { signal });
    grid.addEventListener('keydown', pressKey, { signal });
    grid.addEventListener('focusout', cancelKeys, { signal });
    window.addEventListener('resize', cancelKeys, { signal });
    window.addEventListener('scroll', followPage, { signal });
    grid.addEventListener('touchmove', keepPage, { signal, passive: false });
    return () => {
      over.abort();
      endPress.current?.();
      held.current?.copy.remove();
    };
  }, [grid]);

  return { heldKey, said };
}

/** The surface for dragging a widget; null if another part of it was pressed. */
function moveSurfaceAt({ target }: Event): Element | null {
  return target instanceof Element ? target.closest('[aria-roledescription="draggable"]') : null;
}
