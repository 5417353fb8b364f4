import { ApiError, errorText } from '#/api/ApiError.ts';

/** What a refused change says, at the field it concerns or for the whole form. */
export interface EmailErrors {
  address?: string;
  password?: string;
  form?: string;
}

export function emailChangeErrors(failure: unknown): EmailErrors {
  const { status, detail } = refusalOf(failure);
  if (detail && status === 403) return { password: detail };
  if (detail && (status === 409 || status === 422)) return { address: detail };
  return { form: errorText(failure, "Couldn't send the link. Try again.") };
}

export interface PasswordErrors {
  current?: string;
  next?: string;
  repeated?: string;
  form?: string;
}

export function passwordChangeErrors(failure: unknown): PasswordErrors {
  const { status, detail } = refusalOf(failure);
  if (detail && status === 403) return { current: detail };
  if (detail && status === 422) return { next: detail };
  return { form: errorText(failure, "Couldn't change your password. Try again.") };
}

function refusalOf(failure: unknown): Partial<Pick<ApiError, 'status' | 'detail'>> {
  return failure instanceof ApiError ? failure : {};
}
