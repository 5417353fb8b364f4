import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { WorkspaceImage } from '#/ui/files/WorkspaceImage.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { drawEach } from './drawEach.tsx';
import { type InlinePart, splitInlineMarkdown } from './inline.ts';
import styles from './MarkdownView.module.css';

/** Lets an app replace plain text and links. */
export interface InlineHooks {
  /** Called with a line of plain text. */
  text?: (line: string) => ReactNode;
  /** Any result other than `undefined` is shown in place of the link. */
  link?: (target: string, content: ReactNode) => ReactNode;
}

/** The rendered text of one paragraph, heading, cell or list item. */
export function parseInlineMarkdown(text: string, inline: InlineHooks = {}): ReactNode[] {
  return drawEach(splitInlineMarkdown(text), (part) => drawPart(part, inline));
}

/** Links can't be nested, so addresses and mentions inside a link's text stay plain text. */
const linkText: InlineHooks = { link: (_target, content) => content };

function drawPart(part: InlinePart, inline: InlineHooks): ReactNode {
  switch (part.type) {
    case 'text':
      return drawLines(part.text, inline);
    case 'code':
      return <code className={styles.inlineCode}>{part.text.trim()}</code>;
    case 'strong':
      return <strong>{parseInlineMarkdown(part.text, inline)}</strong>;
    case 'emphasis':
      return <em>{parseInlineMarkdown(part.text, inline)}</em>;
    case 'strikethrough':
      return <del>{parseInlineMarkdown(part.text, inline)}</del>;
    case 'link':
      return (
        <MarkdownLink target={part.target} inline={inline}>
          {parseInlineMarkdown(part.text, linkText)}
        </MarkdownLink>
      );
    case 'picture':
      return <WorkspaceImage path={part.target} alt={part.text} />;
    case 'address':
      return (
        <MarkdownLink target={part.text} inline={inline}>
          {part.text}
        </MarkdownLink>
      );
  }
}

function drawLines(text: string, inline: InlineHooks): ReactNode {
  return drawEach(text.split('\n'), (line, index) => (
    <>
      {index > 0 && <br />}
      {inline.text ? inline.text(line) : line}
    </>
  ));
}

interface MarkdownLinkProps {
  target: string;
  inline?: InlineHooks | undefined;
  children: ReactNode;
}

/** Links to a page of Notes or out of the app; for any other target, only the text is shown. */
export function MarkdownLink({ target, inline, children }: MarkdownLinkProps) {
  const replacement = inline?.link?.(target, children);
  if (replacement !== undefined) return replacement;
  const isNotesPage = /^\/notes\/documents\/[\da-f-]{36}$/i.test(target);
  if (isNotesPage) return <Link to={target}>{children}</Link>;
  return <OutsideLink href={target}>{children}</OutsideLink>;
}
