import { Link } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { BackLink } from '#/ui/page/BackLink.tsx';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import shared from '../journal.module.css';
import { entryPath, journalPath } from '../paths.ts';
import styles from './reflection.module.css';

/** Nothing can be added to a reflection that was kept on another device, but what was typed stays. */
export function UnsentReply({ entry, text }: { entry: string; text: string }) {
  return (
    <>
      <div className={styles.bar}>
        <BackLink to={journalPath}>Journal</BackLink>
      </div>
      <Notice tone="warning">
        <div className={classes(shared.row, shared.inNotice)}>
          <span className={shared.rest}>
            This reflection was kept on another device, so your reply was not sent.
          </span>
          <div className={shared.row}>
            <CopyButton asButton label="Copy reply" text={text} />
            <Button asChild variant="ghost" size="sm">
              <Link to={entryPath(entry)}>View entry</Link>
            </Button>
          </div>
        </div>
      </Notice>
      <div className={styles.answer}>
        <p>{text}</p>
      </div>
    </>
  );
}
