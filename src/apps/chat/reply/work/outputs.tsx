/*
 * Draws what a tool returned, from known shapes to any JSON. The members are of unknown type, so
 * each one is checked before it is shown, and an address becomes a link only if it parses as an
 * HTTP one. JsonTree calls itself for the entries of arrays and objects and ends in
 * LongTextOutput, which folds long values.
 */
import { useState } from 'react';
import { parseHttpUrl } from '#/platform/addresses.ts';
import { classes } from '#/ui/kit/classes.ts';
import { drawEach } from '#/ui/markdown/drawEach.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { humanizeToolName } from '../toolLabels.ts';
import { isPlainObject, isText } from '../toolOutput.ts';
import styles from './outputs.module.css';

type Members = Record<string, unknown>;

export function LongTextOutput({ text, mono = false }: { text: string; mono?: boolean }) {
  const [unfolded, setUnfolded] = useState(false);
  // Keeps at most 12 lines and at most 960 characters of them: 20 short lines are cut to 12, and a
  // single line of 2000 characters to 960. The limit given to `split` drops the further lines.
  const start = text.split('\n', 12).join('\n').slice(0, 960);
  // The start is always a prefix of the text, so a shorter length means that something was cut. A
  // short text of exactly 12 lines gets no button.
  const isLong = start.length < text.length;
  return (
    <div>
      <div className={classes(styles.text, mono && styles.mono)}>
        {isLong && !unfolded ? `${start}…` : text}
      </div>
      {isLong && (
        <button
          type="button"
          className={styles.more}
          aria-expanded={unfolded}
          onClick={() => setUnfolded(!unfolded)}
        >
          {unfolded ? 'Show less' : 'Show more'}
        </button>
      )}
    </div>
  );
}

export function JsonTree({ value }: { value: unknown }) {
  if (Array.isArray(value)) {
    return (
      <ul className={styles.list}>
        {drawEach(value, (entry) => (
          <li>
            {isFinding(entry) ? <SearchResultItem finding={entry} /> : <JsonTree value={entry} />}
          </li>
        ))}
      </ul>
    );
  }
  // The recursion ends here for strings, numbers, booleans and null. A false is shown as "false",
  // and only null becomes a dash.
  if (!isPlainObject(value)) return <LongTextOutput text={value === null ? '—' : String(value)} />;
  return (
    <dl className={styles.members}>
      {Object.entries(value).map(([key, member]) => (
        <div key={key} className={isWide(member) ? styles.wide : styles.narrow}>
          <dt>{humanizeToolName(key)}</dt>
          <dd>
            <JsonTree value={member} />
          </dd>
        </div>
      ))}
    </dl>
  );
}

/**
 * One of the three keys is enough, whatever its value. Such an entry is drawn as a search result,
 * which shows these three members and no others.
 */
const isFinding = (value: unknown): value is Members =>
  isPlainObject(value) && ['title', 'url', 'snippet'].some((key) => key in value);

/**
 * Used only as a condition. The last `&& value` keeps null narrow, as its type is "object" too. A
 * text of 160 characters is still narrow, unless it has a line break.
 */
const isWide = (value: unknown) =>
  isText(value) ? value.length > 160 || value.includes('\n') : typeof value === 'object' && value;

function SearchResultItem({ finding: { title, url, snippet } }: { finding: Members }) {
  // Without a usable address the title is still shown, but as plain text.
  const href = parseHttpUrl(url)?.href;
  return (
    <>
      {href && <PageLink href={href} title={isText(title) ? title : href} />}
      {!href && isText(title) && <LongTextOutput text={title} />}
      {isText(snippet) && <LongTextOutput text={snippet} />}
    </>
  );
}

export function WebSearchResults({ results }: { results: unknown[] }) {
  return (
    <ul className={styles.list}>
      {drawEach(results.filter(isPlainObject), ({ title, url, snippet }) => {
        // The empty object lets the destructuring work when the address doesn't parse. `href` is
        // then undefined, and the result is left out.
        const { href, hostname = '' } = parseHttpUrl(url) ?? {};
        return (
          href && (
            <li>
              <PageLink href={href} title={isText(title) ? title : hostname} />
              <div className={styles.host}>
                <span className={styles.tile} aria-hidden="true">
                  {hostname.charAt(0).toUpperCase()}
                </span>
                {hostname}
              </div>
              {isText(snippet) && <div className={styles.snippet}>{snippet}</div>}
            </li>
          )
        );
      })}
    </ul>
  );
}

export function PageReadResult({ page: { title, url, text } }: { page: Members }) {
  // Without a usable address only the text is shown. An empty title gives way to the host name, so
  // the link always has something to press.
  const address = parseHttpUrl(url);
  return (
    <>
      {address && (
        <>
          <PageLink href={address.href} title={(isText(title) && title) || address.hostname} />
          <div className={styles.host}>{address.hostname}</div>
        </>
      )}
      {isText(text) && <div className={styles.text}>{text}</div>}
    </>
  );
}

const PageLink = ({ href, title }: { href: string; title: string }) => (
  <OutsideLink className={styles.link} href={href}>
    {title}
  </OutsideLink>
);
