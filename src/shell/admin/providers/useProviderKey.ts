import { useEffect, useRef, useState } from 'react';
import { type AiKeyName, getAiApiKey } from '#/api/aiAdmin.ts';

export type ProviderKey = ReturnType<typeof useProviderKey>;

interface KeyField {
  typed?: string | undefined;
  /** The saved key, once the administrator has asked for it. It lives here and nowhere else. */
  stored?: string | undefined;
  shown: boolean;
  /** Why the key could not be read or copied. */
  problem: string;
}

const empty: KeyField = { shown: false, problem: '' };

/** What one API key field holds. A saved key is read only when it is asked for. */
export function useProviderKey(provider: AiKeyName) {
  const [{ typed, stored, shown, problem }, setField] = useState(empty);
  /** Moves when the field is typed in or emptied, so that a key that comes late is dropped. */
  const changes = useRef(0);

  useEffect(
    () => () => {
      changes.current += 1;
    },
    [],
  );

  return {
    value: typed ?? stored ?? '',
    shown,
    problem,
    /** The new key, when one was typed. */
    replacement: typed?.trim() && typed !== stored ? typed : undefined,

    type(text: string) {
      changes.current += 1;
      setField((current) => ({ ...current, typed: text, problem: '' }));
    },

    setShown(now: boolean) {
      setField((current) => ({ ...current, shown: now }));
    },

    setProblem(text: string) {
      setField((current) => ({ ...current, problem: text }));
    },

    /** Gives the key that was typed, else the saved one; nothing when it was typed over meanwhile. */
    async resolve(): Promise<string | undefined> {
      if (typed) return typed;
      const before = changes.current;
      const key = stored ?? (await getAiApiKey(provider)).data.api_key;
      if (changes.current !== before) return undefined;
      setField((current) => ({ ...current, typed: undefined, stored: key }));
      return key;
    },

    /** Gives the step that empties the field once a save has gone through, unless typed in since. */
    afterSave() {
      return () => {
        changes.current += 1;
        setField((current) => {
          const typedSince = current.typed !== undefined && current.typed !== typed;
          return typedSince ? current : empty;
        });
      };
    },
  };
}
