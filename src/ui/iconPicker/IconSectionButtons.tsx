/*
 * Draws one button for each section and reports the id of the pressed one; the scrolling is up to
 * the caller. With `labelled` they are chips with text, otherwise icons whose label serves as name
 * and tooltip.
 */
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './IconSectionButtons.module.css';
import type { IconPickerSection } from './pickerSections.ts';

interface IconSectionButtonsProps {
  sections: readonly IconPickerSection[];
  active: IconPickerSection['id'] | undefined;
  /** Shows the names too, as a row of chips. */
  labelled: boolean;
  onJump: (id: IconPickerSection['id']) => void;
}

export function IconSectionButtons({
  sections,
  active,
  labelled,
  onJump,
}: IconSectionButtonsProps) {
  return (
    <nav
      className={labelled ? styles.chips : styles.icons}
      aria-label={labelled ? 'Icon sections' : 'Jump to section'}
    >
      {sections.map(({ id, label, jumpIcon }) => {
        // Shared by both forms, so that they behave alike. `|| undefined` leaves the attribute out
        // for the other sections, where React would write `aria-current="false"`. During a search
        // `active` is undefined and no button is marked.
        const jump = { 'aria-current': id === active || undefined, onClick: () => onJump(id) };
        return labelled ? (
          <button key={id} type="button" className={styles.chip} {...jump}>
            <AppIcon icon={jumpIcon} size="xs" />
            {label}
          </button>
        ) : (
          <IconButton key={id} label={label} title={label} {...jump}>
            <AppIcon icon={jumpIcon} />
          </IconButton>
        );
      })}
    </nav>
  );
}
