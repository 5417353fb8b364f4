import { useLayoutEffect, useState } from 'react';

/** An address for showing, playing or saving some bytes, for as long as they are held. */
export function useLocalAddress(blob: Blob | undefined): string | undefined {
  const [url, setUrl] = useState<string>();
  useLayoutEffect(() => {
    if (!blob) return;
    // A drawing may hold scripts, so it gets an address that belongs to nobody.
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

/** The same outside a component: who asks for it revokes it. */
export function createLocalAddress(blob: Blob): string {
  const type = harmlessType(blob.type);
  return URL.createObjectURL(blob.type === type ? blob : new Blob([blob], { type }));
}

/**
 * Opened in a tab of its own, a local address is a page of the app, whose scripts could read the
 * sign-in. So what is neither picture nor sound can only be saved; any "+xml" would be a page.
 */
export function harmlessType(type: string): string {
  return /^(?:image|audio)\/[\w.-]+(?=;|$)/.exec(type)?.[0] ?? 'application/octet-stream';
}
