import { type DragEvent, useState } from 'react';
import type { SomeFiles } from './FileInput.tsx';

/** Lets files be dropped on the element with the `handlers`; `isOver` while some are dragged over it. */
export function useFileDrop(onDrop: (files: SomeFiles) => void, enabled = true) {
  // An inner element is entered before the previous one is left; counting prevents flickering.
  const [depth, setDepth] = useState(0);
  const takes = (event: DragEvent) => enabled && event.dataTransfer.types.includes('Files');

  const handlers = {
    onDragEnter: (event: DragEvent) => {
      if (!takes(event)) return;
      event.preventDefault();
      setDepth((entered) => entered + 1);
    },
    onDragOver: (event: DragEvent) => {
      if (!takes(event)) return;
      event.preventDefault();
      event.dataTransfer.dropEffect = 'copy';
    },
    onDragLeave: () => setDepth((entered) => Math.max(0, entered - 1)),
    onDrop: (event: DragEvent) => {
      setDepth(0);
      const [first, ...others] = event.dataTransfer.files;
      if (!enabled || !first) return;
      event.preventDefault();
      onDrop([first, ...others]);
    },
  };
  return { isOver: enabled && depth > 0, handlers };
}
