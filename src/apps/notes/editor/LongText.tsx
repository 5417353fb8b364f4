import { useMemo } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './LongText.module.css';

const linesInPart = 100;

interface LongTextProps {
  body: string;
  /** While the editor reads the page, the text stays. */
  isOpening: boolean;
  onOpen: () => void;
}

/** A page that would hold up the keys while the editor reads it, as the text it is. */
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
        // biome-ignore lint/suspicious/noArrayIndexKey: a part is its place in the text
        <p key={index} className={styles.part}>
          {part}
        </p>
      ))}
    </>
  );
}

/** The browser lays out only the parts on view. */
function partsOf(body: string): string[] {
  const lines = body.split('\n');
  return Array.from({ length: Math.ceil(lines.length / linesInPart) }, (_, index) =>
    lines.slice(index * linesInPart, (index + 1) * linesInPart).join('\n'),
  );
}
