/*
 * Wraps the blob in a named `File` and offers what the shell can do with it: a save button if
 * there is a `fileSave`, a share button if `canShare` is set and the shell accepts the file. A
 * plain link to `url` stands in when neither is possible, except in the Android shell. Both
 * buttons go through `run`, so they share one busy flag and one failure text.
 */
import { Download, Share2 } from 'lucide-react';
import { useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { saveFile } from '#/platform/saveFile.ts';
import iconButton from '#/ui/kit/IconButton.module.css';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './DownloadShareButtons.module.css';

export interface DownloadShareButtonsProps {
  blob: Blob | undefined;
  /** The blob's object or data URL. */
  url: string | undefined;
  name: string;
  contentType?: string | undefined;
  downloadLabel?: string;
  /** Offers to share the file if the shell can. */
  canShare?: boolean;
}

/**
 * Saves or shares a file, in the ways that the current shell supports. Place the buttons in a flex row;
 * if the row wraps, an error gets its own line.
 */
export function DownloadShareButtons({
  blob,
  url,
  name,
  contentType,
  downloadLabel = 'Download',
  canShare = false,
}: DownloadShareButtonsProps) {
  const platform = usePlatform();
  const [busy, setBusy] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);

  // Undefined until there is a blob, and then neither button appears; the link needs only `url`.
  // An empty `contentType` falls back to the blob's own type too, hence `||`.
  const file = blob && new File([blob], name, { type: contentType || blob.type });
  const { fileShare, fileSave, info } = platform;
  // Either falsy or the function to run, so one constant decides both whether the button appears
  // and what it does.
  const share = canShare && file && fileShare?.canShare(file) && (() => fileShare.share(file));
  const save = file && fileSave && (() => saveFile(platform, file));

  // A rejected action ends here, so the click handlers can ignore the promise. A cancelled one
  // leaves no message.
  const run = async (action: () => Promise<void>, failureText: string) => {
    setBusy(true);
    setFailure(null);
    try {
      await action();
    } catch (error) {
      if (!wasCancelled(error)) setFailure(failureText);
    } finally {
      // Also needed after a failure or a cancelled share, or both buttons would stay disabled.
      setBusy(false);
    }
  };

  return (
    <>
      {save && (
        <IconButton
          label={downloadLabel}
          title="Download"
          disabled={busy}
          onClick={() => run(save, 'Could not save this file. Try again.')}
        >
          <Download size={18} strokeWidth={1.75} aria-hidden="true" />
        </IconButton>
      )}
      {!save && url && !share && info.shell !== 'android' && (
        <a
          className={iconButton.button}
          href={url}
          download={name}
          aria-label={downloadLabel}
          title="Download"
        >
          <Download size={18} strokeWidth={1.75} aria-hidden="true" />
        </a>
      )}
      {share && (
        <IconButton
          label="Share"
          title="Share"
          disabled={busy}
          onClick={() => run(share, 'Could not share this file. Try again.')}
        >
          <Share2 size={18} strokeWidth={1.75} aria-hidden="true" />
        </IconButton>
      )}
      {failure && (
        <span role="alert" className={styles.failure}>
          {failure}
        </span>
      )}
    </>
  );
}

/** For example by closing the share sheet. */
const wasCancelled = (error: unknown) => error instanceof Error && error.name === 'AbortError';
