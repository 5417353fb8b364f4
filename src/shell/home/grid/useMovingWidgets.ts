import {
  type Collision,
  type DndContextProps,
  KeyboardSensor,
  type KeyboardSensorOptions,
  MouseSensor,
  TouchSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { useRef, useState } from 'react';
import type { DeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { type PlacedWidget, placedWidgetKey } from '../dashboards.ts';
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
  key: string;
  /** As it was drawn, to follow the pointer. */
  copy: Node | undefined;
}

/** Moving widgets by pointer, touch and keyboard: what the drag and drop needs for it. */
export function useMovingWidgets(options: MovingWidgetsOptions) {
  const { grid, widgets, device, nameOf, onStart, onPreview, onReorder } = options;
  const [held, setHeld] = useState<HeldWidget | null>(null);
  const moving = useRef<{ name: string; move: WidgetMove } | null>(null);
  /** What a screen reader says last. */
  const said = useRef('');
  const [accessibility] = useState(() => accessibilityOf(() => said.current));
  const [keyboard] = useState(() => keyboardOptions(() => moving.current?.move));

  const pickUp = (key: string) => {
    const elements = [...grid.querySelectorAll<HTMLElement>('[data-widget]')];
    const keys = widgets.map(placedWidgetKey);
    const from = keys.indexOf(key);
    const placed = widgets[from];
    if (!placed) return;
    const sizes = widgets.map(({ w }, index) => ({
      columns: columnSpan(w, device),
      height: (elements[index]?.offsetHeight ?? 0) + gridGap,
    }));
    const move = new WidgetMove({ keys, sizes, from, gridWidth: grid.clientWidth });
    moving.current = { name: nameOf(placed), move };
    said.current = `Picked up ${nameOf(placed)}.`;
    setHeld({ key, copy: elements[from]?.firstElementChild?.cloneNode(true) });
    onStart();
  };

  const hold = (offset: { x: number; y: number }) => {
    if (!moving.current?.move.hold(offset)) return;
    const { name, move } = moving.current;
    if (move.spot) said.current = `${name} at ${move.position()}.`;
    onPreview({ order: move.order() });
  };

  const drop = () => {
    const { name, move } = moving.current ?? {};
    if (!move?.spot) return cancel();
    said.current = `Dropped ${name} at ${move.position()}.`;
    setHeld(null);
    // The new order stays on view until the list itself has it.
    onPreview({ order: move.order() });
    if (move.hasMoved()) onReorder(move.order());
  };

  const cancel = () => {
    said.current = 'Move cancelled.';
    setHeld(null);
    onPreview({});
  };

  return {
    held,
    dragAndDrop: {
      accessibility,
      collisionDetection,
      sensors: useSensors(
        useSensor(MouseSensor, mouseOptions),
        useSensor(TouchSensor, touchOptions),
        useSensor(KeyboardSensor, keyboard),
      ),
      onDragStart: ({ activatorEvent }) => pickUp(widgetKeyAt(activatorEvent.target)),
      onDragMove: ({ delta }) => hold(delta),
      onDragEnd: drop,
      onDragCancel: cancel,
    } satisfies DndContextProps,
  };
}

function widgetKeyAt(target: EventTarget | null): string {
  if (!(target instanceof Element)) return '';
  return target.closest<HTMLElement>('[data-widget]')?.dataset.widget ?? '';
}

// The move itself knows where the widget lands.
const noCollisions: Collision[] = [];
const collisionDetection = () => noCollisions;

const mouseOptions = { activationConstraint: { distance: 8 } };
const touchOptions = { activationConstraint: { delay: 250, tolerance: 8 } };

function keyboardOptions(currentMove: () => WidgetMove | undefined): KeyboardSensorOptions {
  return {
    keyboardCodes: { start: ['Space'], end: ['Space', 'Enter', 'Tab'], cancel: ['Escape'] },
    scrollBehavior: 'auto',
    coordinateGetter: (event, { currentCoordinates }) => {
      if (!event.code.startsWith('Arrow')) return undefined;
      event.preventDefault();
      const step = currentMove()?.stepTo(event.code);
      return step && { x: currentCoordinates.x + step.x, y: currentCoordinates.y + step.y };
    },
  };
}

function accessibilityOf(say: () => string): DndContextProps['accessibility'] {
  return {
    // Beside the page: a dialog can then put all of the page out of reach.
    container: document.body,
    announcements: {
      onDragStart: say,
      onDragMove: say,
      onDragOver: say,
      onDragEnd: say,
      onDragCancel: say,
    },
    screenReaderInstructions: {
      draggable:
        'Press Space to pick up a widget, arrow keys to move, Space to drop, and Escape to cancel. Press Enter to configure.',
    },
  };
}
