/*
 * Types chat files and words their size for display, with `fileSizeLine` putting any page count
 * before what `fileSizeText` returns.
 */
import type * as z from 'zod/mini';
import type { chatFileSchema } from './chatFileSchema.ts';

export type ChatFile = z.infer<typeof chatFileSchema>;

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
  // One byte less stays in KB and reads "1024 KB"; "20.0" is cut to "20".
  if (bytes >= mebibyte) return `${(bytes / mebibyte).toFixed(1).replace(/\.0$/, '')} MB`;
  // Even 0 bytes give "1 KB".
  return `${Math.max(1, Math.round(bytes / 1024))} KB`;
}

const mebibyte = 1024 * 1024;
