/*
 * Lists the options of one per-option widget and reports the one that is pressed. Options already
 * on the dashboard stay in the list but are disabled, unlike in the gallery, which leaves out
 * whatever is taken. The component keeps no state: `placed` decides what is taken, and the parent
 * closes it after `onChoose` or `onBack`.
 */
import { ArrowLeft, Check, Plus } from 'lucide-react';
import type { WidgetChoice, WidgetDefinition } from '#/ui/app/app.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { type PlacedWidget, placedWidgetKey } from '../dashboards.ts';
import { useWidgetRegistry } from '../widgetRegistry.ts';
import styles from './WidgetOptionChooser.module.css';

interface WidgetOptionChooserProps {
  definition: WidgetDefinition;
  choices: readonly WidgetChoice[];
  placed: readonly PlacedWidget[];
  onChoose: (option: string) => void;
  onBack: () => void;
}

/** Asks for the option of a per-option widget. */
export function WidgetOptionChooser({
  definition,
  choices,
  placed,
  onChoose,
  onBack,
}: WidgetOptionChooserProps) {
  const { place } = useWidgetRegistry();
  // Holds keys such as `clock#paris` for a widget `clock` with the option `paris`, so the same
  // option of another widget does not count as taken.
  const taken = new Set(placed.map(placedWidgetKey));
  return (
    <div className={styles.chooser}>
      <div className={styles.header}>
        <IconButton
          label="Back to all widgets"
          className={styles.back}
          ref={focusOnce}
          onClick={onBack}
        >
          <ArrowLeft size={18} strokeWidth={1.75} aria-hidden="true" />
        </IconButton>
        <h3>{definition.name}</h3>
      </div>
      <p className={styles.question}>{definition.perOption?.question}</p>
      {choices.map(({ id, label, detail, icon }) => {
        // Builds the key the same way as `galleryItems` does, so that both agree on which options
        // are free.
        const isTaken = taken.has(placedWidgetKey(place(definition.id, id)));
        return (
          <button
            key={id}
            type="button"
            className={styles.choice}
            disabled={isTaken}
            onClick={() => onChoose(id)}
          >
            {icon}
            <span className={styles.text}>
              <span>{label}</span>
              {detail && <span className={styles.detail}>{detail}</span>}
            </span>
            {isTaken ? (
              <span className={styles.taken}>
                <Check size={16} strokeWidth={1.75} aria-hidden="true" />
                On this dashboard
              </span>
            ) : (
              <Plus size={16} strokeWidth={1.75} aria-hidden="true" />
            )}
          </button>
        );
      })}
    </div>
  );
}

/**
 * Defined outside the component to keep its identity: React would call an inline function again
 * after each render, pulling the focus back to this button. It gets null when the button is
 * removed.
 */
const focusOnce = (button: HTMLButtonElement | null) => button?.focus();
