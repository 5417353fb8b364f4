/*
 * Lets the user switch the theme and see its effect on colors, spacing, buttons and text. The
 * swatches and bars refer to CSS variables by name instead of holding values, so they follow a
 * switch without any code here copying the new theme. The only state is the theme preference,
 * which useTheme supplies and changes.
 */
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useTheme } from '#/ui/theme/theme.ts';
import styles from './ThemeDemoPage.module.css';

/**
 * Each token completes the name of a CSS variable: 'secondaryFg' becomes var(--color-secondaryFg).
 * Such names are case-sensitive, and a swatch whose variable does not exist stays unpainted.
 */
const shownColors = [
  { name: 'Primary', token: 'primary' },
  { name: 'Secondary', token: 'secondary' },
  { name: 'Secondary foreground', token: 'secondaryFg' },
  { name: 'Danger', token: 'danger' },
  { name: 'Success', token: 'success' },
  { name: 'Warning', token: 'warning' },
  { name: 'Info', token: 'info' },
];
/**
 * A selection of steps, not a full range. Step 4 draws a bar as wide as var(--spacing-4); for a
 * step without a variable the width would fall back to auto and say nothing about the scale.
 */
const shownSteps = [1, 2, 3, 4, 6, 8, 12, 16];

export function ThemeDemoPage() {
  // The button whose id equals the preference is marked as pressed. If the preference is not among
  // the available themes, no button is.
  const { availableThemes, preference, switchTheme } = useTheme();
  return (
    <PageFrame>
      <PageHeader
        title="Theme Demo"
        summary="Switch between themes and see design tokens in action"
      />
      <SectionCard title="Theme Switcher">
        <div className={styles.row}>
          {availableThemes.map(({ id, name }) => (
            <Button
              key={id}
              variant={id === preference ? 'primary' : 'ghost'}
              aria-pressed={id === preference}
              onClick={() => switchTheme(id)}
            >
              {name}
            </Button>
          ))}
        </div>
      </SectionCard>
      <SectionCard title="Color Tokens">
        <div className={styles.colors}>
          {shownColors.map(({ name, token }) => (
            <div key={token} className={styles.color}>
              <div className={styles.paint} style={{ background: `var(--color-${token})` }} />
              <Text weight="medium">{name}</Text>
              <Text variant="caption" color="subtle">
                var(--color-{token})
              </Text>
            </div>
          ))}
        </div>
      </SectionCard>
      <SectionCard title="Spacing Scale">
        {shownSteps.map((step) => (
          <div key={step} className={styles.step}>
            <div className={styles.bar} style={{ width: `var(--spacing-${step})` }} />
            <Text variant="caption">spacing.{step}</Text>
          </div>
        ))}
      </SectionCard>
      <SectionCard title="Component Variants">
        <div className={styles.row}>
          <Button>Primary</Button>
          <Button variant="secondary">Secondary</Button>
          <Button variant="danger">Danger</Button>
        </div>
      </SectionCard>
      <SectionCard title="Typography Samples">
        <Text>Body text in current theme</Text>
        <Text color="subtle">Subtle text variant</Text>
        <Text variant="caption" color="muted">
          Muted caption text
        </Text>
      </SectionCard>
    </PageFrame>
  );
}
