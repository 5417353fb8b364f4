import { useChatFilePicture, useWorkspacePicture } from './client.ts';
import { useFileViewer } from './FileViewer.tsx';
import styles from './WorkspaceImage.module.css';

export interface WorkspaceImageProps {
  /** A file's path in the assistant's workspace. */
  path: string;
  alt: string;
}

/** A picture from the assistant's workspace, as large as its column; a press opens it. */
export function WorkspaceImage({ path, alt }: WorkspaceImageProps) {
  const viewer = useFileViewer();
  const { data: file, isError: notFound } = useWorkspacePicture(path);
  const content = useChatFilePicture(file?.id ?? '', 'content', Boolean(file), file?.updated_at);

  if (file && content.picture) {
    return (
      <button type="button" className={styles.picture} onClick={() => viewer?.open(file)}>
        <img {...content.picture} alt={alt || file.name} />
      </button>
    );
  }
  const isMissing = file ? content.isError : file === null || notFound;
  if (isMissing) return <span className={styles.missing}>{alt}</span>;
  return <span className={styles.waiting} role="img" aria-label={`Loading ${alt}`} />;
}
