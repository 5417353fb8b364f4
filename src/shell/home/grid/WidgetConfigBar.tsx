/*
 * Shows the controls for one placed widget: width buttons, a switch for quick actions and a button
 * that removes it. It keeps no state of its own: the width and the switch pass `onChange` a
 * function that turns the widget into a changed copy, and the parent gives the result back through
 * `placed`.
 */
import { Trash2 } from 'lucide-react';
import type { MouseEvent } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { Switch } from '#/ui/kit/Switch.tsx';
import { type PlacedWidget, widgetWidths } from '../dashboards.ts';
import { useWidgetRegistry } from '../widgetRegistry.ts';
import { widthLabel } from './gridRules.ts';
import styles from './WidgetConfigBar.module.css';

interface WidgetConfigBarProps {
  placed: PlacedWidget;
  name: string;
  /**
   * Hides the width buttons, as `columnSpan` gives every widget the full width on a phone.
   */
  phone: boolean;
  onChange: (change: (placed: PlacedWidget) => PlacedWidget) => void;
  onRemove: () => void;
}

/** The settings of the selected widget. */
export function WidgetConfigBar({ placed, name, phone, onChange, onRemove }: WidgetConfigBarProps) {
  // Without a definition, the switch for quick actions is left out.
  const definition = useWidgetRegistry().find(placed.widget);
  const remove = ({ currentTarget }: MouseEvent) => {
    // Must come before `onRemove`, as the neighbour is found through the button's place in the
    // DOM.
    focusNeighbour(currentTarget);
    onRemove();
  };
  return (
    <fieldset
      className={styles.bar}
      aria-label={`Configure ${name}`}
      ref={(bar) => bar?.scrollIntoView({ block: 'nearest' })}
    >
      {!phone && (
        <fieldset className={styles.widths} aria-label="Width">
          {widgetWidths.map((w) => (
            <button
              key={w}
              type="button"
              aria-pressed={placed.w === w}
              onClick={() => onChange((widget) => ({ ...widget, w }))}
            >
              {widthLabel(w)}
            </button>
          ))}
        </fieldset>
      )}
      {definition && definition.actions.length > 0 && (
        <span className={styles.actions}>
          <span aria-hidden="true">Quick actions</span>
          <Switch
            label="Quick actions"
            checked={placed.actions !== false}
            onChange={(actions) => onChange((widget) => ({ ...widget, actions }))}
          />
        </span>
      )}
      <Button variant="ghost" size="sm" className={styles.remove} onClick={remove}>
        <Trash2 size={16} strokeWidth={1.75} aria-hidden="true" />
        Remove
      </Button>
    </fieldset>
  );
}

/** Moves the focus to the next widget, so that it does not jump to the top of the page. */
function focusNeighbour(removed: Element): void {
  const widget = removed.closest('[data-widget]');
  // The last widget hands the focus back to the one before it; a lone widget has no neighbour, so
  // nothing is focused.
  const neighbour = widget?.nextElementSibling ?? widget?.previousElementSibling;
  neighbour?.querySelector<HTMLElement>(':scope > [aria-expanded]')?.focus({ preventScroll: true });
}
