/*
 * Writes a text to the platform's clipboard when pressed and confirms it for 1.6 seconds. If
 * writing fails, a dialog shows the text in a read-only field that selects it on focus, ready for
 * the browser's own copy command. The confirmation and the dialog have separate states, as the
 * first ends by itself and the second when the user closes it.
 */
import { Check, Copy } from 'lucide-react';
import { useEffect, useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import styles from './CopyButton.module.css';

export interface CopyButtonProps {
  text: string;
  /** What is copied: "Copy file path". */
  label: string;
  /**
   * Without it, only the icon is visible, and `label` is still read out through `aria-label`. It
   * has no effect together with `asButton`.
   */
  showLabel?: boolean;
  visibleLabel?: string;
  /** Looks like the other buttons beside it, and shows `label`. */
  asButton?: boolean;
}

/** Copies a text; if the clipboard refuses, the user can copy it by hand. */
export function CopyButton({
  text,
  label,
  showLabel = false,
  visibleLabel = 'Copy',
  asButton = false,
}: CopyButtonProps) {
  const { clipboard } = usePlatform();
  const [copied, setCopied] = useState(false);
  const [copyingByHand, setCopyingByHand] = useState(false);

  // The cleanup stops the timer when the button is removed. Another press during the confirmation
  // sets the same value, so the timer isn't restarted.
  useEffect(() => {
    if (!copied) return;
    const timer = setTimeout(() => setCopied(false), 1600);
    return () => clearTimeout(timer);
  }, [copied]);

  const copy = async () => {
    try {
      await clipboard.writeText(text);
      setCopied(true);
    } catch {
      // The confirmation of an earlier press may still be showing, and would contradict the
      // dialog.
      setCopied(false);
      setCopyingByHand(true);
    }
  };

  const Icon = copied ? Check : Copy;
  return (
    <>
      {asButton ? (
        <Button variant="ghost" size="sm" onClick={copy}>
          {copied ? 'Copied' : label}
        </Button>
      ) : (
        <button
          type="button"
          className={styles.button}
          aria-label={copied ? 'Copied' : label}
          onClick={copy}
        >
          <Icon size={14} strokeWidth={1.75} aria-hidden="true" />
          {showLabel && (copied ? 'Copied' : visibleLabel)}
        </button>
      )}
      <Dialog open={copyingByHand} onOpenChange={setCopyingByHand}>
        <DialogContent
          title={label}
          description="Copy the selected text using your browser’s copy command."
        >
          <textarea
            readOnly
            className={styles.byHand}
            aria-label="Text to copy"
            rows={10}
            value={text}
            onFocus={(event) => event.currentTarget.select()}
          />
        </DialogContent>
      </Dialog>
    </>
  );
}
