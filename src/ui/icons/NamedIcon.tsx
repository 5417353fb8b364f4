import { useEffect, useState } from 'react';
import { tryAgain } from '#/platform/tryAgain.ts';
import { findLoadedIcon, loadEmoji, loadIconComponent } from './drawings.ts';
import { useIconResolver } from './iconResolver.ts';

export interface NamedIconProps {
  name: string;
  /** In pixels. */
  size: number;
  /** Shown while the icon loads, and for a name that is not in the set. */
  fallbackName?: string;
}

/** An icon of the set, in the current text colour. */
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
  /** Shown for an emoji without artwork. */
  fallbackName?: string;
}

/** An emoji as a single-colour glyph. Its space stays empty while it loads. */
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

/** The drawing for a name: immediately if it has been loaded, otherwise as soon as it arrives. */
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
    load(name).then(show, () => {
      // Until there is a connection again, the fallback stands in.
      show();
      tryAgain(async () => (shown ? load(name) : undefined)).then(show);
    });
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
