import { useLayoutEffect, useState } from 'react';

/** A local URL for showing, playing or saving a blob, valid while the component uses it. */
export function useLocalAddress(blob: Blob | undefined): string | undefined {
  const [url, setUrl] = useState<string>();
  useLayoutEffect(() => {
    if (!blob) return;
    // An SVG may contain scripts, so it gets a data URL, which has no access to the app's origin.
    if (blob.type.startsWith('image/svg')) {
      const reader = new FileReader();
      reader.onload = () => setUrl(String(reader.result));
      reader.readAsDataURL(blob);
      return () => {
        reader.abort();
        setUrl(undefined);
      };
    }
    const made = createLocalAddress(blob);
    setUrl(made);
    return () => {
      URL.revokeObjectURL(made);
      setUrl(undefined);
    };
  }, [blob]);
  return url;
}

/** The same outside a component: the caller has to revoke it. */
export function createLocalAddress(blob: Blob): string {
  const type = harmlessType(blob.type);
  return URL.createObjectURL(blob.type === type ? blob : new Blob([blob], { type }));
}

/**
 * Opened in its own tab, a blob URL is a page of the app's origin, whose scripts could read the tokens.
 * So anything but images and audio can only be saved; any "+xml" would be a page.
 */
export function harmlessType(type: string): string {
  return /^(?:image|audio)\/[\w.-]+(?=;|$)/.exec(type)?.[0] ?? 'application/octet-stream';
}
