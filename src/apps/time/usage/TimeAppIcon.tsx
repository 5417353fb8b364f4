import { Picture } from '#/ui/kit/Picture.tsx';
import { useTimeAppIcon } from '../client.ts';
import { appDisplayName, type RecordedApp } from '../records.ts';
import styles from './usage.module.css';

export function TimeAppIcon({ app, size = 'md' }: { app: RecordedApp; size?: 'sm' | 'md' }) {
  const [letter = ''] = appDisplayName(app);
  return (
    <span className={styles.icon} data-size={size} aria-hidden="true">
      <Picture
        src={useTimeAppIcon(app)}
        alt=""
        className={styles.picture}
        fallback={letter.toUpperCase()}
      />
    </span>
  );
}
