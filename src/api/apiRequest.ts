import { apiErrorFrom, failConnection } from './ApiError.ts';
import { apiUrl } from './serverBase.ts';
import { sendWithToken } from './tokenRenewal.ts';
import { getAccessToken, rememberUser } from './tokens.ts';

export interface ApiRequestConfig {
  /** A path on the server, built with `serverPath` when it holds a value. */
  url: string;
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Any JSON value, or a multipart form: an object with a file is sent as one. */
  data?: unknown;
  params?: Record<string, unknown>;
  signal?: AbortSignal;
  /** Lets the request outlive its page; always on for a short save from a hidden page. */
  keepalive?: boolean;
  headers?: Record<string, string>;
  responseType?: 'json' | 'blob' | 'stream';
}

/** The server wraps its answers in this. */
export interface Answer<T> {
  data: T;
}

export interface PagedResult<T> {
  page: number;
  page_size: number;
  total: number;
  page_items: T[];
}

const neverRenewed = /\/auth\/(password\/sign-in|password\/sign-up|token\/refresh)(\?|$)/;

/** The one function that talks to the server. */
export function apiRequest(config: ApiRequestConfig & { responseType: 'blob' }): Promise<Blob>;
export function apiRequest(
  config: ApiRequestConfig & { responseType: 'stream' },
): Promise<Response>;
export function apiRequest<T>(config: ApiRequestConfig): Promise<T>;
export async function apiRequest(config: ApiRequestConfig): Promise<unknown> {
  const { method, signal } = config;
  const sentToken = getAccessToken();
  const isSameUser = rememberUser();
  const path = withParams(config.url, config.params);
  const address = apiUrl(path);
  const headers = new Headers(config.headers);
  const body = bodyOf(config.data, headers);
  const keepalive = config.keepalive ?? isLastSave(config, body);
  const ask = method === 'GET' && config.responseType !== 'stream' ? fetchPatiently : fetch;
  const send = (token: string | null) => {
    if (token) headers.set('Authorization', `Bearer ${token}`);
    return ask(address, { method, headers, body, signal, keepalive }).catch(failConnection);
  };
  // Never as another user or to another server.
  const isStillWanted = () => isSameUser() && apiUrl(path) === address;

  const response = neverRenewed.test(config.url)
    ? await send(sentToken)
    : await sendWithToken(send, isStillWanted);
  if (!response.ok) throw apiErrorFrom(response, await response.json().catch(() => ({})));
  // The user may have signed out meanwhile: the next user must not see this answer.
  if (sentToken && !isSameUser()) {
    throw new DOMException('The user has changed.', 'AbortError');
  }
  return answerOf(response, config.responseType).catch(failConnection);
}

/**
 * A bad line may swallow a request, and the browser waits for its answer for minutes. So a read is sent again,
 * each time with more patience, as a slow line needs it.
 */
async function fetchPatiently(address: string, init: RequestInit): Promise<Response> {
  for (let patience = 10_000; ; patience *= 2) {
    const lost = new AbortController();
    const timer = setTimeout(() => lost.abort(), patience);
    const signal = init.signal ? AbortSignal.any([init.signal, lost.signal]) : lost.signal;
    try {
      return await fetch(address, { ...init, signal });
    } catch (failure) {
      if (!lost.signal.aborted) throw failure;
    } finally {
      clearTimeout(timer);
    }
  }
}

/**
 * Whether this may be a field's save while its page is being closed. The browser then cancels every
 * request without `keepalive`, and limits those with it to 64 KB in total.
 */
function isLastSave({ method, responseType }: ApiRequestConfig, body: BodyInit | null): boolean {
  const isSave = method !== 'GET' && !responseType && typeof body === 'string';
  return isSave && body.length < 10_000 && globalThis.document?.visibilityState === 'hidden';
}

async function answerOf(
  response: Response,
  responseType: ApiRequestConfig['responseType'],
): Promise<unknown> {
  if (responseType === 'stream') return response;
  if (response.status === 204) return undefined;
  if (responseType === 'blob') return response.blob();
  const type = response.headers.get('Content-Type') ?? '';
  if (type.includes('application/json')) return response.json();
  // For example a hotel's sign-in page: nothing was loaded or saved, whatever the status code.
  if (type.includes('text/html')) throw new TypeError('A web page answered for the server.');
  return response.text();
}

function bodyOf(data: unknown, headers: Headers): BodyInit | null {
  const form = data instanceof FormData ? data : formWithFile(data);
  if (form) {
    // The browser sets the type itself, with the boundary of this form.
    headers.delete('Content-Type');
    return form;
  }
  if (!data) return null;
  if (!headers.has('Content-Type')) headers.set('Content-Type', 'application/json');
  return JSON.stringify(data);
}

function formWithFile(data: unknown): FormData | undefined {
  const fields = Object.entries(data ?? {});
  if (!fields.some(([, value]) => value instanceof Blob)) return undefined;
  const form = new FormData();
  for (const [name, value] of fields) if (value !== undefined) form.append(name, value);
  return form;
}

function withParams(url: string, params: Record<string, unknown> = {}): string {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(params)) {
    if (value !== null && value !== undefined) query.append(name, String(value));
  }
  if (!query.size) return url;
  return `${url}${url.includes('?') ? '&' : '?'}${query}`;
}
