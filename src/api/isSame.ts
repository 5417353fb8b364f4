import { hashKey } from '@tanstack/react-query';

/** As JSON has it: a missing field and an undefined one are the same. */
export const isSame = (one: unknown, other: unknown): boolean =>
  one === other || hashKey([one]) === hashKey([other]);
