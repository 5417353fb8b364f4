/*
 * Draws one saved change as a row, choosing the element by what the change can do. A file becomes
 * a button that opens the viewer, another item with a linkable path becomes a link, and a failed
 * save without such a path becomes plain text. The two kinds of row share `Words` for the text and
 * `glyph` for the look of the icons. Company icons come from another app through `useApps`, with a
 * plain building in their place until they can be drawn.
 */
import {
  ArrowUpRight,
  BookOpen,
  Building2,
  CircleAlert,
  CirclePlus,
  FileText,
  Pencil,
} from 'lucide-react';
import { Suspense } from 'react';
import { Link } from 'react-router';
import { useApps } from '#/ui/app/knownApps.ts';
import { useFileViewer } from '#/ui/files/FileViewer.tsx';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { ChatFileThumbnail } from '../attachments/thumbnails.tsx';
import type { ChatItem } from '../records.ts';
import styles from './ChangeRow.module.css';
import { isLinkablePath, type SavedChange } from './changes.ts';
import { useMadeFile } from './client.ts';

/** One saved item, with a link to it in its app. */
export function ChangeRow({ change }: { change: SavedChange }) {
  const { item, failed } = change;
  if (item?.kind === 'file') return <FileChangeRow change={change} item={item} />;
  // `undefined` leaves the attribute out, whereas `false` would be written as the text "false" and
  // still match a `[data-failed]` selector.
  const row = { className: styles.row, 'data-failed': failed || undefined };
  const content = (
    <>
      <span className={styles.icon}>
        <ChangeIcon change={change} />
      </span>
      <Words change={change} />
    </>
  );
  // A change that can't be linked is drawn only if it failed; otherwise this returns `false`,
  // which React renders as nothing.
  if (!item || !isLinkablePath(item.href)) return failed && <div {...row}>{content}</div>;
  return (
    <Link {...row} to={item.href}>
      {content}
      <ArrowUpRight className={styles.arrow} size={16} aria-hidden="true" />
    </Link>
  );
}

function FileChangeRow({ change, item }: { change: SavedChange; item: ChatItem }) {
  // A file that came with the change wins over the fetched one. Hooks can't be called
  // conditionally, so the second argument tells this one whether the change lacks its file.
  const fetched = useMadeFile(item.id, !change.file);
  const file = change.file ?? fetched;
  const viewer = useFileViewer();
  return (
    <button
      type="button"
      className={styles.row}
      data-failed={change.failed || undefined}
      disabled={!file}
      onClick={() => file && viewer?.open(file)}
    >
      {file ? <ChatFileThumbnail file={file} size="small" /> : <FileText {...glyph} />}
      <Words change={{ ...change, description: file?.source || change.description }} />
    </button>
  );
}

function Words({ change: { name, failed, description } }: { change: SavedChange }) {
  return (
    <>
      <span className={styles.name}>{name}</span>{' '}
      <span className={styles.description}>{failed ? 'not saved' : description}</span>
    </>
  );
}

const glyph = { size: 16, strokeWidth: 1.75, 'aria-hidden': true };

function ChangeIcon({ change: { item, failed } }: { change: SavedChange }) {
  // Failure is tested before the kind, so a failed save of a note shows the alert and not the
  // note's icon.
  if (failed || !item) return <CircleAlert {...glyph} />;
  if (item.kind === 'job_company') return <CompanyChangeIcon item={item} />;
  if (item.kind === 'skill') return <BookOpen {...glyph} className={styles.skill} />;
  if (item.kind === 'note') return <FileText {...glyph} />;
  return item.action === 'updated' ? <Pencil {...glyph} /> : <CirclePlus {...glyph} />;
}

function CompanyChangeIcon({ item }: { item: ChatItem }) {
  const { CompanyIcon } = useApps().reply;
  // Takes the id out of the path: `/jobs/companies/1a-2b?x=1` gives `1a-2b`, while
  // `/jobs/companies?shelf=watch` gives nothing and so gets the general icon.
  const uuid = /^\/jobs\/companies\/([\da-fA-F-]+)(\?|$)/.exec(item.href)?.[1];
  const anyCompany = <Building2 {...glyph} />;
  if (!uuid || !CompanyIcon) return anyCompany;
  return (
    <ErrorBoundary fallback={anyCompany}>
      <Suspense fallback={anyCompany}>
        <CompanyIcon uuid={uuid} title={item.title} />
      </Suspense>
    </ErrorBoundary>
  );
}
