export interface ServerHealth {
  service: string;
  status: string;
}

/** In ms: how long `probeServer` waits for an answer. */
export const serverProbeTimeout = 10_000;

/** A build setting: the address suggested on the server page until a server is chosen. */
export const defaultServerAddress: string = import.meta.env.VITE_DEFAULT_SERVER ?? '';

/** Returns the origin of a server's address, or throws with a message for the user. */
export function checkServerAddress(address: string, allowLocalHttp = false): string {
  let url: URL;
  try {
    url = new URL(address.trim());
  } catch {
    throw new Error('Enter a full server URL, such as https://ostrel.example.com.');
  }
  const localHttp = allowLocalHttp && url.protocol === 'http:' && url.hostname === 'localhost';
  if (url.protocol !== 'https:' && !localHttp) {
    throw new Error('Use HTTPS to keep your sign-in and personal data encrypted.');
  }
  if (url.username || url.password || url.search || url.hash || url.pathname !== '/') {
    throw new Error('Use the app address only, without a path, password, or query.');
  }
  return url.origin.toLowerCase();
}

/** Checks that there is a working Ostrel server at an address, and returns its origin. */
export async function probeServer(address: string, allowLocalHttp = false): Promise<string> {
  const origin = checkServerAddress(address, allowLocalHttp);
  const stop = new AbortController();
  const timer = setTimeout(() => stop.abort(), serverProbeTimeout);
  let refusal: string | null;
  try {
    refusal = await refusalOf(origin, stop.signal);
  } catch {
    refusal =
      'Could not connect to Ostrel. Check the app URL, network, and server certificate, then try again.';
  } finally {
    clearTimeout(timer);
  }
  if (refusal) throw new Error(refusal);
  return origin;
}

async function refusalOf(origin: string, signal: AbortSignal): Promise<string | null> {
  const response = await fetch(`${origin}/api/v1/iam/health`, { signal, credentials: 'omit' });
  if (response.url && !isSameOrigin(response.url, origin)) {
    return 'The server redirected to another address.';
  }
  if (!response.ok) return 'Server returned an error.';
  return isHealthyServer(await response.json())
    ? null
    : 'This address is not a ready Ostrel instance.';
}

export function isSameOrigin(address: string, origin: string): boolean {
  return URL.canParse(address) && new URL(address).origin.toLowerCase() === origin;
}

export function isHealthyServer(answer: unknown): answer is ServerHealth {
  return (
    typeof answer === 'object' &&
    answer !== null &&
    'service' in answer &&
    answer.service === 'ostrel-iam' &&
    'status' in answer &&
    answer.status === 'healthy'
  );
}
