/*
 * Checks the sign-up rules by changing one field of a valid account at a time.
 */
import { expect, test } from 'vitest';
import { brokenRules, signUpSchema } from './signInRules.ts';

/**
 * At the limits on purpose: the name has exactly 20 characters and the password 8.
 */
const good = { username: 'anna-maria_lee_12345', email: 'anna@example.com', password: 'abcdefg1' };

test('reports the first validation error of each field of a new account', () => {
  expect(brokenRules(signUpSchema, good)).toEqual({});
  // Some values break two rules, to show which is reported: "a." is too short and contains a dot,
  // and "ABCDEF1" has 7 characters and no lowercase letter. The length comes first in both.
  const cases: [Partial<typeof good>, string][] = [
    [{ username: 'a.' }, 'Username must be at least 3 characters'],
    [{ username: `${good.username}6` }, 'Username must be at most 20 characters'],
    [
      { username: 'anna lee' },
      'Username can only contain letters, numbers, dashes, and underscores',
    ],
    [{ email: 'anna@' }, 'Invalid email address'],
    [{ password: 'ABCDEF1' }, 'Password must be at least 8 characters'],
    [{ password: 'ABCDEFG1' }, 'Password must contain at least one lowercase letter'],
    [{ password: 'abcdefgh' }, 'Password must contain at least one number'],
  ];
  for (const [change, message] of cases) {
    // Comparing all values also proves that the unchanged fields report nothing.
    expect(Object.values(brokenRules(signUpSchema, { ...good, ...change }))).toEqual([message]);
  }
});
