import { isRecord } from './recognition.ts';

/**
 * The `cause` of a failure that another try can only repeat: too large, of a wrong type, or about what is gone.
 * Unlike the class of an error, it is kept with a failed save on this device.
 */
export const hopeless = 'hopeless';

export const isHopeless = (failure: unknown): boolean =>
  failure instanceof Error && failure.cause === hopeless;

/** The failure of a server call. */
export class ApiError extends Error {
  override name = 'ApiError';
  readonly status: number;
  /** The text to show to the user. */
  readonly detail: string | null;
  /** The server's `detail`, unchanged. */
  readonly body: unknown;
  readonly code: string | null;

  constructor(message: string, status: number, detail: string | null, body: unknown = null) {
    super(message, [404, 410, 413, 415].includes(status) ? { cause: hopeless } : undefined);
    this.status = status;
    this.detail = detail;
    this.body = body;
    this.code = textMember(body, 'code');
  }
}

/** The server was not reached, or its response broke off. Any other `TypeError` is a bug of ours. */
export class ConnectionLost extends TypeError {}

/** For `catch` of a request. */
export function failConnection(failure: unknown): never {
  throw failure instanceof TypeError
    ? new ConnectionLost(failure.message, { cause: failure })
    : failure;
}

/** The body of a failed response: `detail` is a text, an object, or a list of validation errors. */
export interface ServerErrorBody {
  message?: string;
  detail?:
    | string
    | { message?: string; code?: string; [member: string]: unknown }
    | { msg: string }[];
}

export function apiErrorFrom(response: Response, body: unknown): ApiError {
  const { message, detail = null } = (isRecord(body) ? body : {}) as ServerErrorBody;
  const text =
    typeof detail === 'string'
      ? detail
      : (textMember(detail, 'message') ?? firstValidationMessage(detail));
  return new ApiError(
    message || `API Error: ${response.status} ${response.statusText}`,
    response.status,
    text,
    detail,
  );
}

export function firstValidationMessage(detail: unknown): string | null {
  if (!Array.isArray(detail)) return null;
  return textMember(detail[0], 'msg')?.replace(/^Value error, /, '') ?? null;
}

/** The text to show for a failure; `fallback` is the screen's own sentence. */
export function errorText(failure: unknown, fallback: string): string {
  if (failure instanceof ApiError) return failure.detail ?? fallback;
  // For a lost connection or invalid JSON, the message would be the browser's own.
  if (failure instanceof TypeError || failure instanceof SyntaxError) return fallback;
  if (typeof DOMException !== 'undefined' && failure instanceof DOMException) return fallback;
  return (failure instanceof Error && failure.message) || fallback;
}

/** For `catch`: what is no longer there is no failure, but undefined. */
export function unlessGone(failure: unknown): undefined {
  if (!(failure instanceof ApiError && failure.status === 404)) throw failure;
}

/** For `catch`, where what is outdated (409) or not valid (422) is refused for good: another try ends the same. */
export function refuseForGood(failure: unknown): never {
  if (failure instanceof ApiError && [409, 422].includes(failure.status)) failure.cause = hopeless;
  throw failure;
}

/** Whether the server denied access: the only responses that end a sign-in. */
export function isRefusal(failure: unknown): failure is ApiError {
  return failure instanceof ApiError && (failure.status === 401 || failure.status === 403);
}

function textMember(value: unknown, name: string): string | null {
  const member = isRecord(value) ? value[name] : undefined;
  return typeof member === 'string' ? member : null;
}
