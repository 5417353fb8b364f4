import { useEffect, useRef, useState } from 'react';
import { useChatFilePicture } from './client.ts';
import styles from './LazyPageImage.module.css';

export interface LazyPageImageProps {
  fileId: string;
  /** Starts at 1. */
  page: number;
  version: string;
}

/** A page of a PDF. All but the first are loaded when they scroll into view. */
export function LazyPageImage({ fileId, page, version }: LazyPageImageProps) {
  const box = useRef<HTMLDivElement>(null);
  const [wanted, setWanted] = useState(page === 1);
  const { picture, isError } = useChatFilePicture(fileId, page, wanted, version);
  const name = `Page ${page}`;

  useEffect(() => {
    if (wanted || !box.current) return;
    const observer = new IntersectionObserver((entries) => {
      if (entries.some((entry) => entry.isIntersecting)) setWanted(true);
    });
    observer.observe(box.current);
    return () => observer.disconnect();
  }, [wanted]);

  return (
    // biome-ignore lint/a11y/useSemanticElements: a page is not a set of form fields.
    <div ref={box} className={styles.page} role="group" aria-label={name}>
      {picture ? <img {...picture} alt={name} /> : isError ? `Could not load page ${page}` : name}
    </div>
  );
}
