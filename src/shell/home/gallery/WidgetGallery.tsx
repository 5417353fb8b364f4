/*
 * Lets the user search the widgets that can still be added and add them, as a page section on a
 * phone and in a dialog elsewhere. Both show `GalleryContent`, which switches between the grouped
 * tiles and the chooser for a per-option widget. A press on a tile first moves the focus to a
 * neighbour, then either calls `onAdd` or opens the chooser, which calls `onAdd` with the chosen
 * option. What is offered follows from `placed`, so a tile disappears once the parent passes a
 * list that includes its widget.
 */
import { type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { WidgetDefinition } from '#/ui/app/app.ts';
import { useBackClosesDialog } from '#/ui/dialogs/backClosesDialog.ts';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useElementWidth } from '#/ui/kit/useWidth.ts';
import type { PlacedWidget } from '../dashboards.ts';
import { useWidgetRegistry } from '../widgetRegistry.ts';
import { GalleryTile } from './GalleryTile.tsx';
import {
  type GalleryGroup,
  galleryColumns,
  galleryGroups,
  galleryItems,
  galleryTileSpan,
  type WidgetOptionChoices,
} from './galleryItems.ts';
import styles from './WidgetGallery.module.css';
import { WidgetOptionChooser } from './WidgetOptionChooser.tsx';

interface WidgetGalleryProps {
  /** The widgets already on the dashboard. */
  placed: readonly PlacedWidget[];
  /**
   * `option` is passed only for a per-option widget, after the chooser has asked for it.
   */
  onAdd: (definitionId: string, option?: string) => void;
  onClose: () => void;
  /** Shown if adding a widget failed, as the page's own notice is behind the dialog. */
  failure: ReactNode;
}

/** All widgets that can still be added: instead of the grid on a phone, otherwise in a dialog over it. */
export function WidgetGallery({ placed, onAdd, onClose, failure }: WidgetGalleryProps) {
  const phone = useDeviceClass() === 'mobile';
  // Called before the branch on `phone`, as hooks must run in the same order on every render; the
  // flag carries the condition instead.
  useBackClosesDialog(phone, onClose);
  if (phone) {
    return (
      <section ref={startAtTop} aria-labelledby="widget-gallery">
        <h2 id="widget-gallery" className="visuallyHidden">
          Widget gallery
        </h2>
        <GalleryContent placed={placed} onAdd={onAdd} onClose={onClose} />
        {failure}
      </section>
    );
  }
  return (
    <Dialog open onOpenChange={(open) => !open && onClose()}>
      <DialogContent title="Add widget" className={styles.dialog} footer={failure}>
        <GalleryContent placed={placed} onAdd={onAdd} />
      </DialogContent>
    </Dialog>
  );
}

/** Scrolls to the top, as the page it replaces may have been scrolled; restores the focus when it closes. */
function startAtTop(gallery: HTMLElement): () => void {
  // As a module-level function, this ref callback keeps its identity, so React runs it when the
  // section appears and not again on each render, which would scroll the user back up.
  const opener = document.activeElement;
  window.scrollTo(0, 0);
  return () => {
    // React runs this cleanup before it removes the section, so the focus can still be found
    // inside. A focus that has already moved elsewhere is left alone.
    const hasFocus = gallery.contains(document.activeElement);
    if (hasFocus && opener instanceof HTMLElement) opener.focus();
  };
}

function GalleryContent({
  placed,
  onAdd,
  onClose,
}: Pick<WidgetGalleryProps, 'placed' | 'onAdd'> & { onClose?: () => void }) {
  const registry = useWidgetRegistry();
  const choices = useWidgetOptionChoices();
  const [search, setSearch] = useState('');
  // The per-option widget whose option is being chosen; null shows the tiles. The search text is
  // kept beside it, so it survives a visit to the chooser.
  const [asked, setAsked] = useState<WidgetDefinition | null>(null);
  const content = useRef<HTMLDivElement>(null);

  if (asked) {
    const goBack = () => {
      // Renders the tiles at once. With an ordinary state update, `content.current` would still be
      // null on the next line and nothing would get the focus.
      flushSync(() => setAsked(null));
      // Returns the focus to the tile that opened the chooser. That tile is gone if its last free
      // option has been added, and then this does nothing.
      content.current?.querySelector<HTMLElement>(`[data-adds="${asked.id}"]`)?.focus();
    };
    return (
      <WidgetOptionChooser
        definition={asked}
        choices={choices[asked.id] ?? []}
        placed={placed}
        onChoose={(option) => {
          onAdd(asked.id, option);
          goBack();
        }}
        onBack={goBack}
      />
    );
  }
  // Not narrowed by the search, so that a search without matches can be told apart from a
  // dashboard that already has every widget.
  const items = galleryItems(registry, placed, choices);
  const groups = galleryGroups(registry.homeApps, items, search);
  return (
    <div ref={content} className={styles.content}>
      <div className={styles.top}>
        <input
          type="search"
          className={forms.textControl}
          aria-label="Search widgets"
          placeholder="Search widgets"
          value={search}
          onChange={(event) => setSearch(event.target.value)}
        />
        {onClose && (
          <Button variant="ghost" onClick={onClose}>
            Close
          </Button>
        )}
      </div>
      {groups.length > 0 && (
        <Groups
          groups={groups}
          onPress={(definition) =>
            definition.perOption ? setAsked(definition) : onAdd(definition.id)
          }
        />
      )}
      {/* Always rendered, so that its content is announced when it appears. */}
      <div role="status">
        {groups.length === 0 && (
          <p className={styles.nothing}>
            {items.length ? 'No widget matches.' : 'Every widget is already on this dashboard.'}
          </p>
        )}
      </div>
    </div>
  );
}

function Groups({
  groups,
  onPress,
}: {
  groups: readonly GalleryGroup[];
  onPress: (definition: WidgetDefinition) => void;
}) {
  const [area, areaWidth] = useElementWidth();
  // One column of 256 px per tile and 16 px between them: 1000 px gives floor(1016 / 272) = 3
  // columns, and a width of 0 still gives 1.
  const columns = galleryColumns(areaWidth);
  return (
    <div ref={area} tabIndex={-1} className={styles.groups} style={inColumns(columns)}>
      {groups.map(({ app, items }) => {
        // A group is as wide as its tiles need, up to the whole area. With 4 columns, spans of 2
        // and 1 make a group of 3, while 2, 2 and 1 add up to 5 and wrap within 4.
        const tiles = items.reduce((sum, item) => sum + galleryTileSpan(item), 0);
        const width = Math.min(columns, tiles);
        return (
          <section
            key={app.id}
            className={styles.group}
            aria-labelledby={`widgets-of-${app.id}`}
            style={{ gridColumn: `span ${width}` }}
          >
            <h3 id={`widgets-of-${app.id}`}>{app.label}</h3>
            <div className={styles.tiles} style={inColumns(width)}>
              {items.map((item) => (
                <GalleryTile
                  key={item.definition.id}
                  app={app}
                  item={item}
                  span={Math.min(width, galleryTileSpan(item))}
                  onPress={(button) => {
                    // The pressed tile may disappear: keep the focus in the gallery.
                    neighbourOf(button)?.focus({ preventScroll: true });
                    // Must come after the focus has moved, as this may remove the tile or replace
                    // all tiles with the chooser.
                    onPress(item.definition);
                  }}
                />
              ))}
            </div>
          </section>
        );
      })}
    </div>
  );
}

/** The tile beside that of a button, or else the element around all tiles. */
function neighbourOf(button: HTMLElement): HTMLElement | null | undefined {
  // Finds the element around all groups by its `tabIndex`. A `tabindex` on a tile, a section or
  // the button itself would end the search too early.
  const area = button.closest<HTMLElement>('[tabindex]');
  const buttons = [...(area?.querySelectorAll<HTMLElement>('[data-adds]') ?? [])];
  const place = buttons.indexOf(button);
  // The buttons are in document order across all groups, so the neighbour may belong to another
  // app. For the only tile, both places are undefined and the area takes the focus.
  return buttons[place + 1] ?? buttons[place - 1] ?? area;
}

/**
 * The minimum of 0 lets columns become narrower than their content, so a wide preview cannot
 * stretch its column.
 */
function inColumns(count: number) {
  return { gridTemplateColumns: `repeat(${count}, minmax(0, 1fr))` };
}

function useWidgetOptionChoices(): WidgetOptionChoices {
  const { definitions } = useWidgetRegistry();
  // Keyed by definition id, as both `galleryItems` and the chooser look the options up that way.
  const choices: Record<string, WidgetOptionChoices[string]> = {};
  for (const { id, perOption } of definitions) {
    // biome-ignore lint/correctness/useHookAtTopLevel: the registry never changes, nor do its hooks.
    if (perOption) choices[id] = perOption.useChoices();
  }
  return choices;
}
