import { Camera } from 'lucide-react';
import { PickFileButton } from '#/ui/files/PickFileButton.tsx';
import styles from './photos.module.css';

export interface PhotoPickerProps {
  onPick: (file: File) => void;
  disabled?: boolean;
  /** A tile among the photos. */
  compact?: boolean;
}

export function PhotoPicker({ onPick, disabled = false, compact = false }: PhotoPickerProps) {
  return (
    <PickFileButton
      variant="ghost"
      aria-label="Add a photo"
      inputLabel="Choose a photo"
      accept="image/*,.heic,.heif"
      className={compact ? styles.add : undefined}
      busy={disabled}
      onPick={onPick}
    >
      <Camera size={18} strokeWidth={1.75} aria-hidden="true" />
      {!compact && 'Add a photo'}
    </PickFileButton>
  );
}
