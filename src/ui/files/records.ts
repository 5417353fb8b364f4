/** A file that the assistant can access, with the server's field names. */
export interface ChatFile {
  id: string;
  origin: 'uploaded' | 'made';
  name: string;
  /** The file's path in the assistant's workspace, under "/workspace/". */
  path: string;
  kind: 'image' | 'pdf' | 'word' | 'text';
  content_type: string;
  size_bytes: number;
  pages: number | null;
  width: number | null;
  height: number | null;
  /** Whether the server found text in the file. */
  text_state: 'read' | 'none';
  text_chars: number;
  has_preview: boolean;
  /** The user's short note about an image. */
  note: string | null;
  source: string | null;
  created_at: string;
  /** Changes with every modification, so caches of the file's bytes use it as their key. */
  updated_at: string;
  /** The message that the file was first sent with. */
  sent_in: { session_id: string; title: string; sent_at: string } | null;
}

export interface ChatFileList {
  files: ChatFile[];
  /** How many files the user has. */
  total: number;
}

export interface ChatFileText {
  text: string;
  /** Only the first part is included. */
  truncated: boolean;
}

/** "3 pages · 1.5 MB" */
export function fileSizeLine({
  pages,
  size_bytes,
}: Pick<ChatFile, 'pages' | 'size_bytes'>): string {
  const size = fileSizeText(size_bytes);
  return pages ? `${pages} ${pages === 1 ? 'page' : 'pages'} · ${size}` : size;
}

export function fileSizeText(bytes: number): string {
  if (bytes >= mebibyte) return `${(bytes / mebibyte).toFixed(1).replace(/\.0$/, '')} MB`;
  return `${Math.max(1, Math.round(bytes / 1024))} KB`;
}

const mebibyte = 1024 * 1024;
