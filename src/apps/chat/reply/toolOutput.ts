/**
 * Reads the text that a tool returned or was given. Output that is a JSON object loses its
 * `notice` and is reduced to its `data` member if it has one; text that isn't JSON is kept as it
 * is. The helpers for objects build on the same parser, which gives undefined instead of throwing.
 */
export type ToolOutput = { kind: 'structured'; value: unknown } | { kind: 'text'; text: string };

/** Parses the output of a tool: JSON without its wrapper, or else plain text. */
export function parseToolOutput(text: string): ToolOutput {
  const value = parseJson(text);
  // JSON has no undefined, so this means that the text didn't parse. The text "null" is still
  // structured.
  if (value === undefined) return { kind: 'text', text };
  if (!isPlainObject(value)) return { kind: 'structured', value };
  const { notice: _, ...rest } = value;
  return { kind: 'structured', value: 'data' in rest ? rest.data : rest };
}

/** The same, for callers that need an object. */
export function parseToolData(text: string): Record<string, unknown> | undefined {
  const output = parseToolOutput(text);
  return output.kind === 'structured' && isPlainObject(output.value) ? output.value : undefined;
}

/**
 * Keeps `notice` and `data` in place, unlike the parser for output.
 */
export function parseJsonObject(text: string): Record<string, unknown> | undefined {
  const value = parseJson(text);
  return isPlainObject(value) ? value : undefined;
}

export const isPlainObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const isText = (value: unknown): value is string => typeof value === 'string';

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
