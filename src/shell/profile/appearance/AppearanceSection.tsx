/*
 * Draws the theme choices as one group of radio buttons. It keeps no state of its own: the checked
 * button follows the preference from useTheme, and a choice goes straight to switchTheme, without
 * a save step.
 */
import { useTheme } from '#/ui/theme/theme.ts';
import { SettingsSection } from '../SettingsSection.tsx';
import styles from './AppearanceSection.module.css';
import { themeChoices } from './themeChoices.ts';

export function AppearanceSection() {
  // The preference is matched against the ids in themeChoices, so one without an entry there would
  // leave no button checked.
  const { preference, switchTheme } = useTheme();
  return (
    <SettingsSection section="appearance">
      <fieldset className={styles.choices}>
        <legend>Theme</legend>
        {themeChoices.map(({ id, label, icon: Icon }) => (
          <label key={id} className={styles.choice}>
            <input
              type="radio"
              name="theme"
              className="visuallyHidden"
              checked={id === preference}
              onChange={() => switchTheme(id)}
            />
            <Icon size={20} strokeWidth={1.75} aria-hidden="true" />
            {label}
          </label>
        ))}
      </fieldset>
    </SettingsSection>
  );
}
