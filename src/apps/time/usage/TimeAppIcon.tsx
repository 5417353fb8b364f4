import { Picture } from '#/ui/kit/Picture.tsx';
import { useTimeAppIcon } from '../client.ts';
import { appDisplayName, type RecordedApp } from '../records.ts';
import styles from './usage.module.css';

export function TimeAppIcon({ app, size = 'md' }: { app: RecordedApp; size?: 'sm' | 'md' }) {
  const [letter = ''] = appDisplayName(app).toUpperCase();
  return (
    <span className={styles.icon} data-size={size} aria-hidden="true">
      {app.app_icon ? <AppPicture app={app} letter={letter} /> : letter}
    </span>
  );
}

function AppPicture({ app, letter }: { app: RecordedApp; letter: string }) {
  return <Picture src={useTimeAppIcon(app)} alt="" className={styles.picture} fallback={letter} />;
}
