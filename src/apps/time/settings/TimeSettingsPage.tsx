/*
 * Lays out the settings page: a header, then categories and recorders in columns. It passes no
 * data down, so each section loads its own and can fail without the other.
 */
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import styles from '../time.module.css';
import { RecordersSection } from './RecordersSection.tsx';
import { TimeCategoriesSection } from './TimeCategoriesSection.tsx';

export function TimeSettingsPage() {
  return (
    <PageFrame>
      <PageHeader
        title="Settings"
        summary="Categories for your time, and the devices that record it."
      />
      <div className={styles.columns}>
        <TimeCategoriesSection />
        <RecordersSection />
      </div>
    </PageFrame>
  );
}
