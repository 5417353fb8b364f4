/*
 * Switches between the sections and the search results, and adds the jump buttons, the preview and
 * the removal. The query belongs to the parent, so that the field works before this part has
 * loaded; what is previewed and whether a jump was made is kept here. A choice is recorded as
 * recent and then goes to `onSelect` with the current colour. The sections stay mounted but hidden
 * during a search, so clearing the query needn't build them again.
 */
import { useEffectEvent, useLayoutEffect, useMemo, useState } from 'react';
import { flushSync } from 'react-dom';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import type { ColorIndex } from '#/ui/icons/palette.ts';
import { useCustomIcons } from '#/ui/icons/useCustomIcons.ts';
import { Button } from '#/ui/kit/Button.tsx';
import styles from './IconPicker.module.css';
import type { IconPickerSettings } from './IconPicker.tsx';
import { IconSectionButtons } from './IconSectionButtons.tsx';
import { IconSearchResults, IconSections } from './IconSections.tsx';
import { catalogueIconLabel } from './iconLabels.ts';
import { iconPickerSections } from './pickerSections.ts';
import { useRecentIcons } from './recentIcons.ts';
import { useSectionJumps } from './sectionJumps.ts';

interface IconChoicesProps extends Pick<IconPickerSettings, 'onSelect'> {
  isWide: boolean;
  query: string;
  onQueryChange: (query: string) => void;
  current: string | null;
  color: ColorIndex | null;
  allowRemove: boolean;
}

/** The icons of the picker, by section or as found, and the buttons around them. */
export function IconChoices({
  isWide,
  query,
  onQueryChange,
  current,
  color,
  allowRemove,
  onSelect,
}: IconChoicesProps) {
  const [previewed, setPreviewed] = useState<string | null>(null);
  // Stays true after the first jump, so all sections remain rendered from then on.
  const [jumped, setJumped] = useState(false);
  const { byId } = useCustomIcons();
  const { recent, recordRecent } = useRecentIcons();
  const hasRecent = recent.length > 0;
  // Depends on whether there are recent icons, not on which: going from two to three keeps the
  // same array, and the memoized sections get no new prop from it.
  const sections = useMemo(
    () => iconPickerSections.filter(({ id }) => id !== 'recent' || hasRecent),
    [hasRecent],
  );
  const { list, active, scrollHandlers, jumpTo, startOver } = useSectionJumps(sections, 'feelings');

  // Spaces alone are no search, so the sections stay visible for a query of "  ".
  const searching = query.trim() !== '';
  // The icon under the pointer wins; when the pointer leaves, `previewed` is null and the current
  // icon returns.
  const shown = previewed ?? current;
  // An effect event, so that the layout effect can depend on the query alone and needn't rerun
  // when `startOver` changes.
  const showFromStart = useEffectEvent(() => {
    startOver();
    setPreviewed(null);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs at each key.
  useLayoutEffect(() => showFromStart(), [query]);
  // Must keep its identity while the pointer moves over the icons. Each preview re-renders this
  // component, and a new object would re-render every icon in the memoized lists. For the same
  // reason `previewed` isn't part of it.
  const choice = useMemo(
    () => ({
      current,
      color,
      onChoose: (chosen: string) => {
        recordRecent(chosen);
        onSelect(chosen, color);
      },
      onPreview: setPreviewed,
    }),
    [current, color, recordRecent, onSelect],
  );

  // Placed above the list in a wide picker, where a search hides it, and in the footer otherwise,
  // where it stays during a search as a way out of it.
  const sectionButtons = (
    <IconSectionButtons
      sections={sections}
      active={searching ? undefined : active}
      labelled={isWide}
      onJump={(id) => {
        // A section must be rendered and visible before it can be scrolled to.
        flushSync(() => {
          // Clearing the query unhides the sections, and `jumped` renders those beyond the first
          // few.
          onQueryChange('');
          setJumped(true);
        });
        // Has to come after `flushSync`. A cleared query also runs the layout effect within it, so
        // `startOver` is done before the jump and can't undo it.
        jumpTo(id);
      }}
    />
  );

  return (
    <>
      {isWide && !searching && sectionButtons}
      <div ref={list} className={styles.list} {...(!searching && scrollHandlers)}>
        {searching && <IconSearchResults query={query.trim()} choice={choice} />}
        <div hidden={searching}>
          <IconSections sections={sections} choice={choice} complete={jumped} />
        </div>
      </div>
      <div className={styles.footer}>
        {isWide ? (
          <div className={styles.preview}>
            <AppIcon icon={shown} variant="tile" size="md" color={color} />
            <AppIcon icon={shown} size="md" color={color} />
            <span>{catalogueIconLabel(shown, byId)}</span>
          </div>
        ) : (
          sectionButtons
        )}
        {allowRemove && current && (
          <Button variant="ghost" size="sm" onClick={() => onSelect(null, null)}>
            {isWide ? 'Remove icon' : 'Remove'}
          </Button>
        )}
      </div>
    </>
  );
}
