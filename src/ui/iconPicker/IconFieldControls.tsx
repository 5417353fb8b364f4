/*
 * Offers an icon and its colour as a form field: a tile that opens the full picker, a few quick
 * icons, and a row of colours. The record's values come in as props and are normalized first; each
 * change goes out through `onChange` as a complete pair, so the half that wasn't touched is sent
 * along unchanged. Only whether the picker is open is kept outside, in the history.
 */
import { useId } from 'react';
import { useHistoryDialog } from '#/ui/dialogs/useHistoryDialog.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { normalizeIconReference } from '#/ui/icons/iconReference.ts';
import { paletteIndex } from '#/ui/icons/palette.ts';
import { useCustomIcons } from '#/ui/icons/useCustomIcons.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useAtRest } from '#/ui/page/rest.ts';
import { ColorPicker } from './ColorPicker.tsx';
import styles from './IconField.module.css';
import type { IconFieldProps } from './IconField.tsx';
import { IconPickerDialog } from './IconPickerDialog.tsx';
import { catalogueIconLabel } from './iconLabels.ts';
import { quickIconsByContext } from './quickIcons.ts';
import { useRecentIcons } from './recentIcons.ts';

export function IconFieldControls({
  icon,
  color: givenColor,
  label = 'Icon',
  context = 'default',
  fallback = 'icon:folder',
  showColor = true,
  allowNeutralColor = true,
  allowRemove = false,
  onChange,
}: IconFieldProps) {
  // Kept in the history, so that Back closes the picker and not the form around it.
  const id = useId();
  // All fields use the same name in the history, so the id stored with it tells which field's
  // picker is open. Without that comparison, two icon fields on a page would open together.
  const picker = useHistoryDialog('iconPicker');
  const choosing = picker.shown === id;
  const choose = () => picker.show(id);
  const { recent, recordRecent } = useRecentIcons();
  // Everything below compares and reports this normalized reference, not the `icon` prop.
  const current = normalizeIconReference(icon);
  const color = paletteIndex(givenColor);
  // The order is the priority, as only six are kept. With A as current and B, A, C as recent, this
  // starts with A, B, A; the Set drops the second A and the icons of the context fill the other
  // four places. C isn't offered unless the context has it. Without a current icon the null is
  // filtered out, before the cut, so it takes no place.
  const offered = [current, ...recent.slice(0, 2), ...quickIconsByContext[context]];
  // A chosen icon comes first, but not while the user is still trying them.
  const { atRest: quickIcons, area } = useAtRest(
    [...new Set(offered)].filter((one) => one !== null).slice(0, 6),
  );
  // The user's own icons matter here only while the picker is open or when the current icon or a
  // recent one is among them, as `byId` is needed to name those. The check covers all recent
  // icons, not just the two on offer.
  const { byId } = useCustomIcons(
    choosing || [current, ...recent].some((one) => one?.startsWith('custom:')),
  );

  // Clear keeps the colour, whereas removing the icon within the picker reports null for both. A
  // colour can be chosen without an icon: `onChange` then gets a null icon with that colour. The
  // fallback is for the tile alone; the picker is told that there is no icon.
  return (
    <fieldset>
      <legend className={styles.label}>{label}</legend>
      <div className={styles.row}>
        <button
          type="button"
          className={styles.tile}
          aria-label="Open full icon picker"
          title="Choose icon"
          onClick={choose}
        >
          <AppIcon icon={current} color={color} variant="tile" size="md" fallback={fallback} />
        </button>
        <fieldset ref={area} className={styles.quickIcons} aria-label="Quick icons">
          {quickIcons.map((ref) => (
            <IconButton
              key={ref}
              label={catalogueIconLabel(ref, byId)}
              title={catalogueIconLabel(ref, byId)}
              aria-pressed={ref === current}
              onClick={() => {
                // The full picker records its choices itself; a quick icon doesn't pass through
                // it, so it is recorded here.
                recordRecent(ref);
                onChange({ icon: ref, color });
              }}
            >
              <AppIcon icon={ref} />
            </IconButton>
          ))}
        </fieldset>
        <Button variant="ghost" size="sm" onClick={choose}>
          More…
        </Button>
        {allowRemove && current && (
          <Button variant="ghost" size="sm" onClick={() => onChange({ icon: null, color })}>
            Clear
          </Button>
        )}
      </div>
      {showColor && (
        <ColorPicker
          value={color}
          allowNeutral={allowNeutralColor}
          onChange={(chosen) => onChange({ icon: current, color: chosen })}
        />
      )}
      <IconPickerDialog
        open={choosing}
        onOpenChange={(open) => (open ? choose() : picker.close())}
        icon={current}
        color={color}
        showColor={showColor}
        allowNeutralColor={allowNeutralColor}
        allowRemove={allowRemove}
        onSelect={(ref, chosen) => onChange({ icon: ref, color: chosen })}
        onColorChange={(chosen) => onChange({ icon: current, color: chosen })}
      />
    </fieldset>
  );
}
