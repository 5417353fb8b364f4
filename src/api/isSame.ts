import { hashKey } from '@tanstack/react-query';

/** Compares as JSON does: a missing field equals an undefined one. */
export const isSame = (one: unknown, other: unknown): boolean =>
  one === other || hashKey([one]) === hashKey([other]);
