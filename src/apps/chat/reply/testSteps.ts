/*
 * Builds the tool steps and items that tests feed in, with defaults that the last argument can
 * override.
 */
import type { ChatItem, ChatToolStep } from '../records.ts';

/** A finished call, for tests. Anything but a string becomes JSON. */
export const stepOf = (
  name: string,
  input: unknown = {},
  output: unknown = '',
  rest: Partial<ChatToolStep> = {},
): ChatToolStep => ({
  id: name,
  name,
  input_summary: asText(input),
  output: asText(output),
  status: 'ok',
  ...rest,
});

const asText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));

/**
 * The id defaults to the title, so a renamed item needs its old id in `rest`.
 */
export const itemOf = (
  kind: ChatItem['kind'],
  title: string,
  rest: Partial<ChatItem> = {},
): ChatItem => ({
  kind,
  action: 'created',
  id: title,
  title,
  href: '/wallet',
  ...rest,
});
