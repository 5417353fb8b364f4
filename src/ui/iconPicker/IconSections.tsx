/*
 * Draws the picker's icons, either by section or as the results of a search. Both lists are
 * memoized and take the same `choice`, so they depend on the caller to keep that object stable.
 * The user's own icons and the recent ones are read from hooks here, and a change in those
 * re-renders the lists as well.
 */
import { memo, useDeferredValue, useMemo } from 'react';
import { useCustomIcons } from '#/ui/icons/useCustomIcons.ts';
import { CustomIconSection } from './CustomIconSection.tsx';
import { type IconChoice, IconGrid } from './IconGrid.tsx';
import styles from './IconPicker.module.css';
import { iconCatalogue } from './iconCatalogue.ts';
import { catalogueIconLabel } from './iconLabels.ts';
import { searchIcons } from './iconSearch.ts';
import type { IconPickerSection } from './pickerSections.ts';
import { useRecentIcons } from './recentIcons.ts';

interface IconSectionsProps {
  sections: readonly IconPickerSection[];
  choice: IconChoice;
  /** Render all sections now. */
  complete: boolean;
}

/** Hundreds of icons, re-rendered only when the selection changes. */
export const IconSections = memo(function IconSections({
  sections,
  choice,
  complete,
}: IconSectionsProps) {
  // The picker opens with the first sections; the rest follows immediately afterwards.
  const inTurn = useDeferredValue(sections, sections.slice(0, 4));
  // A jump can't wait for the deferred rest, because its target may be the fifth section or a
  // later one; `complete` skips the waiting.
  const drawn = complete ? sections : inTurn;
  const { byId } = useCustomIcons();
  const { recent } = useRecentIcons();
  // Recent icons are stored as references only and get their labels here; other sections keep the
  // order of the catalogue. The custom section never comes here, as it has its own component.
  const iconsOf = (id: string) =>
    id === 'recent'
      ? recent.map((ref) => ({ ref, label: catalogueIconLabel(ref, byId) }))
      : iconCatalogue.filter(({ section }) => section === id);

  return drawn.map(({ id, label }) =>
    id === 'custom' ? (
      <CustomIconSection key={id} {...choice} />
    ) : (
      <section key={id} data-section={id} aria-label={id === 'recent' ? 'Recent icons' : label}>
        <h3 className={styles.heading}>{label}</h3>
        <IconGrid {...choice} icons={iconsOf(id)} />
      </section>
    ),
  );
});

export const IconSearchResults = memo(function IconSearchResults({
  query,
  choice,
}: {
  /**
   * Already trimmed by the caller, so typing a space after "cat" changes no prop and starts no new
   * search.
   */
  query: string;
  choice: IconChoice;
}) {
  const { items } = useCustomIcons();
  // Searches again when the user's own icons change too, so that an added or deleted one is
  // reflected in open results.
  const results = useMemo(() => searchIcons(query, items), [query, items]);
  return (
    <section aria-label="Search results">
      <h3 className={styles.heading} aria-live="polite">
        Results ({results.length})
      </h3>
      {!results.length && <p className={styles.note}>No icons match “{query}”.</p>}
      <IconGrid {...choice} icons={results} />
    </section>
  );
});
