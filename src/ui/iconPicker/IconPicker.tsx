import { X } from 'lucide-react';
import { useMemo, useState } from 'react';
import { flushSync } from 'react-dom';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { normalizeIconReference } from '#/ui/icons/iconReference.ts';
import { type ColorIndex, type ColorValue, paletteIndex } from '#/ui/icons/palette.ts';
import { useCustomIcons } from '#/ui/icons/useCustomIcons.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { ColorPicker } from './ColorPicker.tsx';
import styles from './IconPicker.module.css';
import { IconSearchField } from './IconSearchField.tsx';
import { IconSectionButtons } from './IconSectionButtons.tsx';
import { IconSearchResults, IconSections } from './IconSections.tsx';
import { catalogueIconLabel } from './iconLabels.ts';
import { iconPickerSections } from './pickerSections.ts';
import { useRecentIcons } from './recentIcons.ts';
import { useSectionJumps } from './sectionJumps.ts';

export interface IconPickerSettings {
  icon: string | null | undefined;
  color?: ColorValue;
  showColor?: boolean;
  allowNeutralColor?: boolean;
  allowRemove?: boolean;
  /** An icon was selected, or removed together with its colour. */
  onSelect: (icon: string | null, color: ColorIndex | null) => void;
  /** Without it, a new colour is reported by `onSelect`, with the current icon. */
  onColorChange?: ((color: ColorIndex | null) => void) | undefined;
}

export interface IconPickerProps extends IconPickerSettings {
  /** Laid out for a wide dialog, a phone's bottom sheet, or a popover. */
  mode: 'wide' | 'sheet' | 'compact';
  title?: string;
  onClose?: () => void;
}

/** All icons: recent ones, the user's own and a curated selection by section, and the rest by search. */
export function IconPicker({
  mode,
  title,
  onClose,
  icon,
  color: givenColor,
  showColor = true,
  allowNeutralColor = true,
  allowRemove = false,
  onSelect,
  onColorChange,
}: IconPickerProps) {
  const [query, setQuery] = useState('');
  const [previewed, setPreviewed] = useState<string | null>(null);
  const [jumped, setJumped] = useState(false);
  const { byId } = useCustomIcons();
  const { recent, recordRecent } = useRecentIcons();
  const hasRecent = recent.length > 0;
  const sections = useMemo(
    () => iconPickerSections.filter(({ id }) => id !== 'recent' || hasRecent),
    [hasRecent],
  );
  const { list, active, scrollHandlers, jumpTo, startOver } = useSectionJumps(sections, 'feelings');

  const isWide = mode === 'wide';
  const searching = query.trim() !== '';
  const current = normalizeIconReference(icon);
  const color = paletteIndex(givenColor);
  const shown = previewed ?? current;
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
  const chooseColor = (chosen: ColorIndex | null) => {
    if (onColorChange) onColorChange(chosen);
    else if (current) onSelect(current, chosen);
  };

  const sectionButtons = (
    <IconSectionButtons
      sections={sections}
      active={searching ? undefined : active}
      labelled={isWide}
      onJump={(id) => {
        // A section must be rendered and visible before it can be scrolled to.
        flushSync(() => {
          setQuery('');
          setJumped(true);
        });
        jumpTo(id);
      }}
    />
  );

  return (
    <div className={classes(styles.picker, styles[mode])}>
      {mode !== 'compact' && (title || onClose) && (
        <div className={styles.header}>
          <h2 className={styles.title}>{title ?? 'Choose icon'}</h2>
          <IconButton className={styles.close} label="Close icon picker" onClick={onClose}>
            <X size={18} strokeWidth={1.75} aria-hidden="true" />
          </IconButton>
        </div>
      )}
      <div className={styles.tools}>
        <IconSearchField
          value={query}
          takesFocus={mode !== 'sheet'}
          onChange={(text) => {
            startOver();
            setPreviewed(null);
            setQuery(text);
          }}
        />
        {showColor && (
          <ColorPicker value={color} onChange={chooseColor} allowNeutral={allowNeutralColor} />
        )}
      </div>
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
    </div>
  );
}
