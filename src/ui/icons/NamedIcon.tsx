import { useEffect, useState } from 'react';
import { findLoadedIcon, loadEmoji, loadIconComponent } from './drawings.ts';
import { useIconResolver } from './iconResolver.ts';

export interface NamedIconProps {
  name: string;
  /** In pixels. */
  size: number;
  /** Drawn while the icon is fetched, and for a name that the set does not have. */
  fallbackName?: string;
}

/** One icon of the set, in the colour of the text around it. */
export function NamedIcon({ name, size, fallbackName = 'file-text' }: NamedIconProps) {
  const { resolveIcon } = useIconResolver();
  const own = useDrawing(name, resolveIcon, loadIconComponent).drawing;
  const fallback = useDrawing(own ? null : fallbackName, resolveIcon, loadIconComponent).drawing;
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={1.75}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
      // biome-ignore lint/security/noDangerouslySetInnerHtml: the build took it from the icon set
      dangerouslySetInnerHTML={{ __html: own ?? fallback ?? findLoadedIcon('file-text') ?? '' }}
    />
  );
}

export interface EmojiIconProps {
  code: string;
  size: number;
  /** Drawn for an emoji without artwork. */
  fallbackName?: string;
}

/** One emoji as a single-colour glyph. Its place stays empty while it is fetched. */
export function EmojiIcon({ code, size, fallbackName = 'file-text' }: EmojiIconProps) {
  const { resolveEmoji } = useIconResolver();
  const { drawing, loading } = useDrawing(code, resolveEmoji, loadEmoji);
  if (!drawing && !loading) return <NamedIcon name={fallbackName} size={size} />;
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 32 32"
      aria-hidden="true"
      // biome-ignore lint/security/noDangerouslySetInnerHtml: the build took it from the artwork
      dangerouslySetInnerHTML={{ __html: drawing ?? '' }}
    />
  );
}

/** The drawing of a name: at once when it is at hand, else as soon as it has been fetched. */
function useDrawing(
  name: string | null,
  find: (name: string) => string | undefined,
  load: (name: string) => Promise<string | undefined>,
) {
  const [fetched, setFetched] = useState<{ name: string; drawing?: string | undefined }>();
  const atHand = name === null ? undefined : find(name);
  const missing = name !== null && atHand === undefined;

  useEffect(() => {
    if (!missing) return;
    let shown = true;
    const show = (drawing?: string) => shown && setFetched({ name, drawing });
    // Without a connection the fallback stays; the next element that shows the name asks again.
    load(name).then(show, () => show());
    return () => {
      shown = false;
    };
  }, [missing, name, load]);

  const answered = fetched?.name === name;
  return {
    drawing: atHand ?? (answered ? fetched?.drawing : undefined),
    loading: missing && !answered,
  };
}
