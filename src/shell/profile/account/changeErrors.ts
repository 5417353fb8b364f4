/*
 * Turns the failure of an email or password change into messages placed at the field they concern.
 * Only an ApiError that carries a detail can name a field, and its status picks which one.
 * Everything else ends as the caller's text for the whole form.
 */
import { ApiError } from '#/api/ApiError.ts';

/** The errors of a rejected change, by field, or for the whole form. */
export interface EmailErrors {
  address?: string;
  password?: string;
  form?: string;
}

export function emailChangeErrors(failure: unknown, text: string): EmailErrors {
  const { status, detail } = refusalOf(failure);
  if (detail && status === 403) return { password: detail };
  // With the detail 'Taken', a 409 gives { address: 'Taken' }, while a 500 gives the caller's text
  // under form.
  if (detail && (status === 409 || status === 422)) return { address: detail };
  return { form: text };
}

export interface PasswordErrors {
  current?: string;
  next?: string;
  repeated?: string;
  form?: string;
}

export function passwordChangeErrors(failure: unknown, text: string): PasswordErrors {
  const { status, detail } = refusalOf(failure);
  if (detail && status === 403) return { current: detail };
  if (detail && status === 422) return { next: detail };
  return { form: text };
}

function refusalOf(failure: unknown): Partial<Pick<ApiError, 'status' | 'detail'>> {
  // The empty object leaves status and detail undefined, so both callers fall through to the
  // general text.
  return failure instanceof ApiError ? failure : {};
}
