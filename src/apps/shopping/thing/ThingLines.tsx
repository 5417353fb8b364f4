import { User } from 'lucide-react';
import { Fragment } from 'react';
import { dotted } from '#/ui/kit/texts.ts';
import look from '../look.module.css';
import type { ShoppingThing } from '../records.ts';
import styles from './ThingLines.module.css';

/** What a thing must be like, and what it must not be like. */
export function ThingLines({ thing: { lines, not_like } }: { thing: ShoppingThing }) {
  if (lines.length + not_like.length === 0) return null;
  return (
    <dl className={look.pairs}>
      {lines.map(({ label, value, origin }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two lines may be the same, and none has state.
        <Fragment key={index}>
          <dt>{label}</dt>
          <dd>
            {value}{' '}
            {origin === 'your sizes' && (
              <span className={styles.origin}>
                <User size={12} aria-hidden="true" />
                your sizes
              </span>
            )}
          </dd>
        </Fragment>
      ))}
      {not_like.length > 0 && (
        <>
          <dt>Not like</dt>
          <dd>{dotted(...not_like)}</dd>
        </>
      )}
    </dl>
  );
}
