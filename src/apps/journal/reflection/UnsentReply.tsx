import { Link } from 'react-router';
import { Notice } from '#/ui/kit/Notice.tsx';
import { BackLink } from '#/ui/page/BackLink.tsx';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import shared from '../journal.module.css';
import { entryPath, journalPath } from '../paths.ts';
import styles from './reflection.module.css';

/** Nothing can be added to a reflection that was kept on another device, but what was typed stays. */
export function UnsentReply({ entry, text }: { entry: string; text: string }) {
  return (
    <div className={shared.stack}>
      <BackLink to={journalPath}>Journal</BackLink>
      <Notice tone="warning">
        This reflection was kept on another device, so your reply was not sent.{' '}
        <Link to={entryPath(entry)} className={shared.link}>
          View entry
        </Link>
      </Notice>
      <div className={styles.answer}>
        <p>{text}</p>
      </div>
      <div className={shared.row}>
        <CopyButton asButton label="Copy reply" text={text} />
      </div>
    </div>
  );
}
