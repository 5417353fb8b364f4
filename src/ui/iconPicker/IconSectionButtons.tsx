import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import styles from './IconSectionButtons.module.css';
import type { IconPickerSection } from './pickerSections.ts';

interface IconSectionButtonsProps {
  sections: readonly IconPickerSection[];
  active: IconPickerSection['id'] | undefined;
  /** With their names, as a row of chips. */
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
      {sections.map(({ id, label, jumpIcon }) => (
        <button
          key={id}
          type="button"
          aria-label={label}
          title={labelled ? undefined : label}
          aria-current={id === active || undefined}
          onClick={() => onJump(id)}
        >
          <AppIcon icon={jumpIcon} size={labelled ? 'xs' : 'sm'} />
          {labelled && label}
        </button>
      ))}
    </nav>
  );
}
