import { Fragment } from 'react';
import rows from '#/ui/page/sectionList.module.css';
import styles from './meals.module.css';

/** A row's second line, which wraps between its parts and not between an amount and its unit. */
export function PartsLine({ parts, separator = ' · ' }: { parts: string[]; separator?: string }) {
  return (
    <span className={rows.sectionRowMeta}>
      <span>
        {parts.map((part, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two parts can read alike.
          <Fragment key={index}>
            <span className={styles.part}>
              {part}
              {index < parts.length - 1 && separator.trimEnd()}
            </span>{' '}
          </Fragment>
        ))}
      </span>
    </span>
  );
}
