import { useMemo } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './LongText.module.css';

const linesInPart = 100;

interface LongTextProps {
  body: string;
  /** The text stays visible while the editor parses the page. */
  isOpening: boolean;
  onOpen: () => void;
}

/** Shows a page as plain text when parsing it for the editor would block typing. */
export function LongText({ body, isOpening, onOpen }: LongTextProps) {
  const parts = useMemo(() => partsOf(body), [body]);
  return (
    <>
      {!isOpening && (
        <Notice tone="info" className={styles.notice}>
          <p>This page is very long, so it is shown as plain text.</p>
          <Button variant="secondary" size="sm" onClick={onOpen}>
            Open the editor
          </Button>
          <p>That takes a few seconds.</p>
        </Notice>
      )}
      {parts.map((part, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a part is identified by its position in the text
        <p key={index} className={styles.part}>
          {part}
        </p>
      ))}
    </>
  );
}

/** Split into parts, so that the browser lays out only the visible ones. */
function partsOf(body: string): string[] {
  const lines = body.split('\n');
  return Array.from({ length: Math.ceil(lines.length / linesInPart) }, (_, index) =>
    lines.slice(index * linesInPart, (index + 1) * linesInPart).join('\n'),
  );
}
