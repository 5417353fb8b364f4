import { useChatFilePicture, useWorkspacePicture } from './client.ts';
import { useFileViewer } from './FileViewer.tsx';
import styles from './WorkspaceImage.module.css';

export interface WorkspaceImageProps {
  /** A file's path in the assistant's workspace. */
  path: string;
  alt: string;
}

/** An image from the assistant's workspace, as wide as its column; a press opens it. */
export function WorkspaceImage({ path, alt }: WorkspaceImageProps) {
  const viewer = useFileViewer();
  const { file, isMissing } = useWorkspacePicture(path);
  const { picture, isError } = useChatFilePicture(
    file?.id ?? '',
    'content',
    file !== undefined,
    file?.updated_at,
  );

  if (file && picture) {
    return (
      <button
        type="button"
        className={styles.picture}
        // Without a viewer to open it, it is only an image.
        disabled={!viewer}
        onClick={() => viewer?.open(file)}
      >
        <img {...picture} alt={alt || file.name} />
      </button>
    );
  }
  if (isMissing || isError) return <span className={styles.missing}>{alt}</span>;
  return <span className={styles.waiting} role="img" aria-label={`Loading ${alt}`} />;
}
