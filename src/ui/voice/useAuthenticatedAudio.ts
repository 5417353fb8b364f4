import { useEffect, useRef } from 'react';
import { createLocalAddress } from '#/ui/files/localAddress.ts';
import { readBytes } from '#/ui/files/serverBytes.ts';

/**
 * Gives the way to an address that an `audio` can play. That element sends no sign-in, so a note on
 * the server is fetched, when first asked for, and held until the source changes.
 */
export function useAuthenticatedAudio(source: string): () => Promise<string> {
  const held = useRef<{ request: AbortController; address?: string }>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: what is held belongs to one source.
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
