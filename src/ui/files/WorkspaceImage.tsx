import { useChatFileBlob, useWorkspacePicture } from './client.ts';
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
  const { data: file, isError } = useWorkspacePicture(path);
  const picture = useChatFileBlob(file?.id ?? '', 'content', Boolean(file), file?.updated_at);

  if (file && picture.url) {
    return (
      <button type="button" className={styles.picture} onClick={() => viewer?.open(file)}>
        <img src={picture.url} alt={alt || file.name} />
      </button>
    );
  }
  const isMissing = file ? picture.isError : file === null || isError;
  if (isMissing) return <span className={styles.missing}>{alt}</span>;
  return <span className={styles.waiting} role="img" aria-label={`Loading ${alt}`} />;
}
