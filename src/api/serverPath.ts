/**
 * Builds a server path: serverPath`/api/v1/wallet/accounts/${id}`. Every inserted value becomes
 * one encoded segment, so that no id can change the rest of the path.
 */
export function serverPath(texts: TemplateStringsArray, ...values: (string | number)[]): string {
  return texts.reduce((path, text, index) => path + segment(values[index - 1]) + text);
}

function segment(value: string | number | undefined): string {
  const text = String(value ?? '');
  if (text === '' || text === '.' || text === '..') {
    throw new Error(`"${text}" cannot stand in a server path.`);
  }
  return encodeURIComponent(text);
}
