import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { forgetOnUserChange } from '#/api/tokens.ts';

/** The last value of each name, with the entry of the history that it belongs to. */
const kept = new Map<string, { entry: string; value: unknown }>();
forgetOnUserChange(() => kept.clear());

/** State that Back finds again: who lacks an ingredient has to leave the editor for the catalogue. */
export function useKeptState<Value>(name: string, start: () => Value) {
  const { key, pathname } = useLocation();
  const entry = `${key} ${pathname}`;
  const [value, setValue] = useState(() => {
    const last = kept.get(name);
    return last?.entry === entry ? (last.value as Value) : start();
  });
  useEffect(() => {
    kept.set(name, { entry, value });
  }, [name, entry, value]);
  return [value, setValue] as const;
}
