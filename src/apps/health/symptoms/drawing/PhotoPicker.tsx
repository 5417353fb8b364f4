/*
 * A file button for photos, as a labelled button or an icon-only tile.
 */
import { Camera } from 'lucide-react';
import type { Work } from '#/api/waiting.ts';
import { PickFileButton } from '#/ui/files/PickFileButton.tsx';
import styles from './photos.module.css';

export interface PhotoPickerProps {
  onPick: (file: File) => void;
  busy?: Work;
  /** A tile among the photos. */
  compact?: boolean;
}

export function PhotoPicker({ onPick, busy, compact = false }: PhotoPickerProps) {
  // HEIC and HEIF are listed by extension too, since some systems don't recognise them as images.
  // The aria-label names the compact tile, which has no text.
  return (
    <PickFileButton
      variant="ghost"
      aria-label="Add a photo"
      inputLabel="Choose a photo"
      accept="image/*,.heic,.heif"
      className={compact ? styles.add : undefined}
      busy={busy}
      onPick={onPick}
    >
      <Camera size={18} strokeWidth={1.75} aria-hidden="true" />
      {!compact && 'Add a photo'}
    </PickFileButton>
  );
}
