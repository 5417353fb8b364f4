import { useEffect, useRef, useState } from 'react';
import { type AiKeyName, getAiApiKey } from '#/api/aiAdmin.ts';

export type ProviderKey = ReturnType<typeof useProviderKey>;

interface KeyField {
  typed?: string | undefined;
  /** The saved key, once the administrator has asked to see it. It is stored nowhere else on the client. */
  stored?: string | undefined;
  shown: boolean;
  /** Why the key could not be loaded or copied. */
  problem: string;
}

const empty: KeyField = { shown: false, problem: '' };

/** The state of an API key field. A saved key is only loaded on request. */
export function useProviderKey(provider: AiKeyName) {
  const [{ typed, stored, shown, problem }, setField] = useState(empty);
  /** Incremented when the field is edited or cleared, so that a key that arrives later is dropped. */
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
    /** The new key, if one was typed. */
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

    /** Returns the typed key, or else the saved one; undefined if the field was edited while loading it. */
    async resolve(): Promise<string | undefined> {
      if (typed) return typed;
      const before = changes.current;
      const key = stored ?? (await getAiApiKey(provider)).data.api_key;
      if (changes.current !== before) return undefined;
      setField((current) => ({ ...current, typed: undefined, stored: key }));
      return key;
    },

    /** Returns a function to call after a save: it clears the field, unless it has been edited since. */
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
