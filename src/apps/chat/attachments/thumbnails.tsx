import { FileText } from 'lucide-react';
import { useChatFilePicture } from '#/ui/files/client.ts';
import { useLocalAddress } from '#/ui/files/localAddress.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { classes } from '#/ui/kit/classes.ts';
import { Picture } from '#/ui/kit/Picture.tsx';
import styles from './thumbnails.module.css';

interface ChatFileThumbnailProps {
  file: ChatFile;
  /** Large and compact are for a picture by itself, the others for one next to a name. */
  size?: 'small' | 'medium' | 'compact' | 'large';
}

/** A fixed size, so that nothing moves when the picture loads. */
export function ChatFileThumbnail({ file, size = 'medium' }: ChatFileThumbnailProps) {
  const { picture } = useChatFilePicture(file.id, 'preview', file.has_preview, file.updated_at);
  return (
    <span className={classes(styles.thumbnail, styles[size])} data-kind={file.kind}>
      {picture ? <img {...picture} alt="" /> : <FileIcon size={size === 'small' ? 16 : 24} />}
    </span>
  );
}

/** The thumbnail of a file that isn't uploaded yet. */
export function LocalFileThumbnail({ file }: { file: File | undefined }) {
  const url = useLocalAddress(file?.type.startsWith('image/') ? file : undefined);
  return (
    <span className={classes(styles.thumbnail, styles.small)}>
      <Picture src={url} alt="" fallback={<FileIcon size={32} />} />
    </span>
  );
}

const FileIcon = ({ size }: { size: number }) => (
  <FileText size={size} strokeWidth={1.5} absoluteStrokeWidth aria-hidden="true" />
);
