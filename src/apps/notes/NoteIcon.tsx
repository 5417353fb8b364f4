/*
 * Draws a page's icon and color through `AppIcon`, with a file icon as the fallback, also when no
 * page is given.
 */
import { AppIcon, type AppIconProps } from '#/ui/icons/AppIcon.tsx';
import type { NotebookEntry } from './records.ts';

interface NoteIconProps extends Pick<AppIconProps, 'size' | 'variant'> {
  page?: Pick<NotebookEntry, 'icon' | 'color'> | undefined;
}

export function NoteIcon({ page, ...look }: NoteIconProps) {
  return <AppIcon icon={page?.icon} color={page?.color} fallback="icon:file-text" {...look} />;
}
