/*
 * Holds the rules for the sign-in and sign-up forms, and turns a failed validation into one
 * message per field. Checks run in the order listed, each on the result of those before, so names
 * are trimmed before they are measured. A length rule that fails aborts the checks after it, and
 * `brokenRules` then keeps the first issue of each field.
 */
import * as z from 'zod/mini';

const atLeast = (length: number, message: string) =>
  z.minLength(length, { error: message, abort: true });

/** A phone's keyboard adds a space after a name that it suggests. Passwords may have spaces. */
export const signInSchema = z.object({
  login: z.string().check(z.trim(), atLeast(1, 'Username or email is required')),
  password: z.string().check(atLeast(1, 'Password is required')),
});

/**
 * `  ab ` is trimmed to 2 characters and fails the minimum of 3. The password is not trimmed:
 * `ABCDEFG1` is long enough, but stops at the lowercase rule.
 */
export const signUpSchema = z.object({
  username: z
    .string()
    .check(
      z.trim(),
      atLeast(3, 'Username must be at least 3 characters'),
      z.maxLength(20, { error: 'Username must be at most 20 characters', abort: true }),
      z.regex(
        /^[a-zA-Z0-9_-]*$/,
        'Username can only contain letters, numbers, dashes, and underscores',
      ),
    ),
  email: z.string().check(z.trim(), z.email('Invalid email address')),
  password: z.string().check(
    atLeast(8, 'Password must be at least 8 characters'),
    z.regex(/[a-z]/, {
      error: 'Password must contain at least one lowercase letter',
      abort: true,
    }),
    z.regex(/[0-9]/, 'Password must contain at least one number'),
  ),
});

/** The first validation error of each field. */
export function brokenRules<T extends object>(
  schema: z.ZodMiniType<T>,
  values: T,
): Partial<Record<keyof T, string>> {
  const result = schema.safeParse(values);
  const broken: Partial<Record<keyof T, string>> = {};
  for (const issue of result.error?.issues ?? []) {
    broken[issue.path[0] as keyof T] ??= issue.message;
  }
  return broken;
}
