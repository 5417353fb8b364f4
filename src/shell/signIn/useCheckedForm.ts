/*
 * Keeps the values of a form and derives its messages from the schema during rendering, so that
 * they can't lag behind the values. `field` gives the props of one input; `submit` either sends
 * the values or turns the messages on.
 */
import { useState } from 'react';
import type * as z from 'zod/mini';
import { brokenRules } from './signInRules.ts';

/** A form that is validated when it is submitted, and from then on at every key press. */
export function useCheckedForm<T extends Record<string, string>>(
  schema: z.ZodMiniType<T>,
  empty: T,
  send: (values: T) => void,
) {
  const [values, setValues] = useState(empty);
  const [checking, setChecking] = useState(false);
  const errors: Partial<Record<keyof T, string>> = checking ? brokenRules(schema, values) : {};

  return {
    field: <Name extends keyof T & string>(name: Name) => ({
      name,
      value: values[name],
      errorMessage: errors[name] ?? '',
      onChange: (value: string) => setValues((current) => ({ ...current, [name]: value })),
    }),
    submit: () => {
      const { success, data } = schema.safeParse(values);
      setChecking(!success);
      // `data` is what the schema returns, not what was typed: where it trims, `ann ` is sent as
      // `ann`.
      if (success) send(data);
    },
  };
}
