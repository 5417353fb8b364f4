/**
 * A read-only record of strings by string key, without entries.
 */
export const pictures: Readonly<Record<string, string>> = {};
