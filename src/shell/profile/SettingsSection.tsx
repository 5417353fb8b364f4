import type { ReactNode } from 'react';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { BackLink } from '#/ui/page/BackLink.tsx';
import { getProfileSection, type ProfileSectionId } from './profileSections.ts';
import styles from './SettingsSection.module.css';

interface SettingsSectionProps {
  section: ProfileSectionId;
  label?: string;
  /** The section's button, or its save status. */
  side?: ReactNode;
  children: ReactNode;
}

/** The frame of a section: a part of the long page, or on a phone its own page. */
export function SettingsSection({ section, label, side, children }: SettingsSectionProps) {
  const phone = useDeviceClass() === 'mobile';
  const { caption, ...known } = getProfileSection(section);
  const name = label ?? known.label;
  if (!phone) {
    return (
      <section id={section} aria-labelledby={`${section}-heading`} className={styles.section}>
        <header className={styles.header}>
          <div>
            <h2 id={`${section}-heading`}>{name}</h2>
            <p className={styles.caption}>{caption}</p>
          </div>
          {side}
        </header>
        {children}
      </section>
    );
  }
  // For these two, the back link is in the shell's header.
  const isBare = section === 'app' || section === 'shopping';
  return (
    <section aria-label={name} className={styles.section}>
      {/* The headings inside are `h3`, as on the long page. */}
      <h2 className="visuallyHidden">{name}</h2>
      {!isBare && (
        <>
          <div className={styles.phoneHeader}>
            <BackLink to="/profile">Profile & settings</BackLink>
            {side}
          </div>
          <p className={styles.caption}>{caption}</p>
        </>
      )}
      {children}
    </section>
  );
}
