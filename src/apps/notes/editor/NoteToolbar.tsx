/*
 * Draws the text style picker, the tool buttons and the form for a link's address. A tool with a
 * command runs it in the editor, while the one without a command opens and closes the form. The
 * active marks and the heading level come in through `formatting`, so the toolbar itself keeps
 * only the state of the link form. Pressing the mouse on a tool is kept from moving the focus, so
 * the cursor stays in the text.
 */
import {
  Bold,
  ChartColumn,
  Code,
  Italic,
  Link,
  List,
  ListChecks,
  ListOrdered,
  type LucideIcon,
  Quote,
  Redo2,
  SquareCode,
  Strikethrough,
  Table,
  Undo2,
} from 'lucide-react';
import { type FormEvent, memo, useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import type { BuiltEditor, Formatting } from './buildEditor.ts';
import type { CommandName } from './commands.ts';
import styles from './NoteEditor.module.css';

/** A tool with a `mark` shows whether that mark is active at the cursor. */
const tools: { label: string; Icon: LucideIcon; command?: CommandName; mark?: string }[] = [
  { label: 'Bold', Icon: Bold, command: 'bold', mark: 'strong' },
  { label: 'Italic', Icon: Italic, command: 'italic', mark: 'emphasis' },
  { label: 'Strikethrough', Icon: Strikethrough, command: 'strike', mark: 'strike_through' },
  { label: 'Inline code', Icon: Code, command: 'code', mark: 'inlineCode' },
  { label: 'Bullet list', Icon: List, command: 'bulletList' },
  { label: 'Numbered list', Icon: ListOrdered, command: 'numberedList' },
  { label: 'Task list', Icon: ListChecks, command: 'taskList' },
  { label: 'Quote', Icon: Quote, command: 'quote' },
  { label: 'Code block', Icon: SquareCode, command: 'codeBlock' },
  { label: 'Insert table', Icon: Table, command: 'table' },
  { label: 'Insert chart', Icon: ChartColumn, command: 'chart' },
  { label: 'Insert link', Icon: Link },
  { label: 'Undo', Icon: Undo2, command: 'undo' },
  { label: 'Redo', Icon: Redo2, command: 'redo' },
];

/**
 * Level 0 stands for plain text, as in `Formatting`. The picker works with strings, so the level
 * becomes "2" here and is turned back into 2 before it reaches `setHeading`.
 */
const textStyles = [0, 1, 2, 3, 4, 5, 6].map((level) => ({
  value: String(level),
  label: level ? `Heading ${level}` : 'Text',
}));

const linkAddress = /^(https?:\/\/|mailto:|kb:\/\/doc\/)[^\s\p{Cc}]+$/iu;

interface NoteToolbarProps {
  /** Undefined until it is ready. */
  editor: BuiltEditor | undefined;
  /**
   * The editor reports a new object only when the marks or the heading level differ, which lets
   * `memo` skip the toolbar during plain typing.
   */
  formatting: Formatting;
}

export const NoteToolbar = memo(function NoteToolbar({ editor, formatting }: NoteToolbarProps) {
  const [linking, setLinking] = useState(false);
  // Trimmed while typing. It survives a cancel, so reopening the form shows it again, and is
  // cleared once applied.
  const [address, setAddress] = useState('');

  const applyLink = (event: FormEvent) => {
    // Without this the browser would submit the form and reload the page.
    event.preventDefault();
    // The link goes to the selection in the editor's own state, which remains while the focus is
    // in the form. The command also puts the focus back into the text.
    editor?.applyLink(address);
    setLinking(false);
    setAddress('');
  };
  const cancelLink = () => {
    setLinking(false);
    // No command runs here to bring the focus back, so it is done explicitly.
    editor?.focus();
  };

  return (
    <Disclosure summary="Formatting" className={styles.formatting}>
      <div role="toolbar" aria-label="Note formatting" className={styles.toolbar}>
        <div>
          <Select
            size="sm"
            aria-label="Text style"
            disabled={!editor}
            options={textStyles}
            value={String(formatting.heading)}
            onChange={(level) => editor?.setHeading(Number(level))}
          />
        </div>
        {tools.map(({ label, Icon, command, mark }) => (
          <IconButton
            key={label}
            label={label}
            title={label}
            disabled={!editor}
            aria-pressed={mark ? formatting.marks.includes(mark) : undefined}
            aria-expanded={command ? undefined : linking}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => (command ? editor?.run(command) : setLinking(!linking))}
          >
            <Icon size={16} strokeWidth={1.75} aria-hidden="true" />
          </IconButton>
        ))}
      </div>
      {linking && (
        <form className={styles.linkForm} onSubmit={applyLink}>
          <div>
            <TextInput
              autoFocus
              size="sm"
              inputMode="url"
              autoCapitalize="none"
              aria-label="Link URL"
              placeholder="https://…"
              value={address}
              onChange={(typed) => setAddress(typed.trim())}
              onKeyDown={(event) => event.key === 'Escape' && cancelLink()}
            />
          </div>
          <Button type="submit" size="sm" disabled={!linkAddress.test(address)}>
            Apply link
          </Button>
          <Button variant="ghost" size="sm" onClick={cancelLink}>
            Cancel
          </Button>
        </form>
      )}
    </Disclosure>
  );
});
