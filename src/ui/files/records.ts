/** A file that the assistant can see, as the server names its members. */
export interface ChatFile {
  id: string;
  origin: 'uploaded' | 'made';
  name: string;
  /** Where the file lies in the assistant's workspace, under "/workspace/". */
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
  /** The user's few words about a picture. */
  note: string | null;
  source: string | null;
  created_at: string;
  /** Moves with every change, so that caches of the file's bytes are kept apart by it. */
  updated_at: string;
  /** The message that first carried the file. */
  sent_in: { session_id: string; title: string; sent_at: string } | null;
}

export interface ChatFileList {
  files: ChatFile[];
  /** How many files the user has. */
  total: number;
}

export interface ChatFileText {
  text: string;
  /** Only the first part is given. */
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
