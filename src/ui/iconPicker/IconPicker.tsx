import { X } from 'lucide-react';
import { Suspense, useState } from 'react';
import { normalizeIconReference } from '#/ui/icons/iconReference.ts';
import { type ColorIndex, type ColorValue, paletteIndex } from '#/ui/icons/palette.ts';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { ColorPicker } from './ColorPicker.tsx';
import styles from './IconPicker.module.css';
import { IconSearchField } from './IconSearchField.tsx';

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

const IconChoices = lazyScreen(async () => (await import('./IconChoices.tsx')).IconChoices);

/**
 * All icons: recent ones, the user's own and a curated selection by section, and the rest by search. They
 * load on their own, since the names of all icons are large; the search can be typed at once.
 */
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
  const current = normalizeIconReference(icon);
  const color = paletteIndex(givenColor);
  const chooseColor = (chosen: ColorIndex | null) => {
    if (onColorChange) onColorChange(chosen);
    else if (current) onSelect(current, chosen);
  };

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
        <IconSearchField value={query} takesFocus={mode !== 'sheet'} onChange={setQuery} />
        {showColor && (
          <ColorPicker value={color} onChange={chooseColor} allowNeutral={allowNeutralColor} />
        )}
      </div>
      <ErrorBoundary>
        <Suspense fallback={<LoadingLine>Loading icons…</LoadingLine>}>
          <IconChoices
            isWide={mode === 'wide'}
            query={query}
            onQueryChange={setQuery}
            current={current}
            color={color}
            allowRemove={allowRemove}
            onSelect={onSelect}
          />
        </Suspense>
      </ErrorBoundary>
    </div>
  );
}
