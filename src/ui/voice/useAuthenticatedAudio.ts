import { useEffect, useRef } from 'react';
import { createLocalAddress } from '#/ui/files/localAddress.ts';
import { readBytes } from '#/ui/files/serverBytes.ts';

/**
 * Returns a function that resolves to a URL for an `audio` element. Such an element sends no access
 * token, so a note on the server is fetched when first needed, and kept until the source changes.
 */
export function useAuthenticatedAudio(source: string): () => Promise<string> {
  const held = useRef<{ request: AbortController; address?: string }>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the request and its URL belong to one source.
  useEffect(
    () => () => {
      held.current?.request.abort(new DOMException('Playback cancelled', 'AbortError'));
      if (held.current?.address) URL.revokeObjectURL(held.current.address);
      held.current = undefined;
    },
    [source],
  );

  return async () => {
    if (!source.startsWith('/api/v1/journal/')) return source;
    held.current ??= { request: new AbortController() };
    const note = held.current;
    if (!note.address) {
      const bytes = await readBytes(source, note.request.signal);
      note.request.signal.throwIfAborted();
      note.address ??= createLocalAddress(bytes);
    }
    return note.address;
  };
}
