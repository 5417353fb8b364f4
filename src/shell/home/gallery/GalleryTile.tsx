/*
 * Draws one addable widget as an inert preview, with a single button as the tile's only control.
 * An item with `free` options gets a card that lists some of them, while any other item is shown
 * as the widget itself in its `placed` form. A press only hands the button to `onPress`; adding
 * the widget and moving the focus are left to the caller.
 */
import { Plus } from 'lucide-react';
import type { AppEntry, WidgetChoice, WidgetDefinition } from '#/ui/app/app.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetContext } from '#/ui/widgets/widgetContext.ts';
import { PlacedWidgetView } from '../PlacedWidgetView.tsx';
import styles from './GalleryTile.module.css';
import type { GalleryItem } from './galleryItems.ts';

interface GalleryTileProps {
  app: AppEntry;
  item: GalleryItem;
  span: number;
  /**
   * Receives the pressed button itself, so that the caller can find the tiles around it before
   * this one goes away.
   */
  onPress: (button: HTMLButtonElement) => void;
}

/** A preview of a widget, covered by the button that adds it. */
export function GalleryTile({ app, item, span, onPress }: GalleryTileProps) {
  // `free` decides the preview: `galleryItems` sets it only for per-option widgets and leaves out
  // those with no free option, so it is never an empty list here.
  const { definition, placed, free } = item;
  return (
    <div className={styles.tile} style={{ gridColumn: `span ${span}` }}>
      <div className={styles.preview} inert aria-hidden="true">
        {free ? (
          <PerOptionWidgetPreview app={app} definition={definition} free={free} />
        ) : (
          <PlacedWidgetView placed={placed} phone />
        )}
      </div>
      <button
        type="button"
        data-adds={definition.id}
        className={styles.add}
        aria-label={`Add ${app.label} · ${definition.name}`}
        onClick={({ currentTarget }) => onPress(currentTarget)}
      >
        <span className={styles.sign}>
          <Plus size={16} strokeWidth={2} aria-hidden="true" />
        </span>
      </button>
    </div>
  );
}

const galleryPreviewChipLimit = 5;

/** Shows the options available for a per-option widget. */
function PerOptionWidgetPreview({
  app,
  definition: { name, actions, perOption },
  free,
}: {
  app: AppEntry;
  definition: WidgetDefinition;
  free: readonly WidgetChoice[];
}) {
  // Zero or negative when all options fit, which hides the count: 7 options give 2 and show "+2
  // more", while 3 give -2.
  const more = free.length - galleryPreviewChipLimit;
  return (
    <WidgetContext value={{ name, actions: true, extraRows: 0 }}>
      <WidgetCard
        app={app}
        actions={actions.map((label) => (
          <span key={label} className={styles.chip}>
            {label}
          </span>
        ))}
      >
        <div className={styles.chips}>
          {free.slice(0, galleryPreviewChipLimit).map(({ id, label, icon }) => (
            <span key={id} className={styles.chip}>
              {icon}
              {label}
            </span>
          ))}
          {more > 0 && <span>+{more} more</span>}
        </div>
        <p className={styles.prompt}>{perOption?.prompt}</p>
      </WidgetCard>
    </WidgetContext>
  );
}
