import { createHash, createHmac, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import type { Services } from '../family.ts';

export function hashPassword(password: string): string {
  const salt = randomBytes(16);
  return `${salt.toString('hex')}:${scryptSync(password, salt, 32).toString('hex')}`;
}

export function isPassword(password: string, hash: string): boolean {
  const [salt = '', digest = ''] = hash.split(':');
  return equal(scryptSync(password, Buffer.from(salt, 'hex'), 32), Buffer.from(digest, 'hex'));
}

export function randomToken(): string {
  return randomBytes(32).toString('base64url');
}

/** Only this digest of a token is stored, so that nobody can sign in with a copy of the store. */
export function digestOf(token: string): string {
  return createHash('sha256').update(token).digest('hex');
}

export interface AccessClaims {
  sub: string;
  /** The session to which this token belongs. */
  sid: string;
  /** Identifies the refresh token that was issued together with it. */
  pair: string;
  /** Seconds since the epoch. */
  exp: number;
  /** Makes two tokens issued in the same second differ. */
  jti: string;
}

export function signAccessToken(services: Services, claims: AccessClaims): string {
  const payload = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`;
  return `${payload}.${signature(services, payload)}`;
}

/** Returns the claims of a token, or null if it wasn't signed by this server or has expired. */
export function readAccessToken(services: Services, token: string): AccessClaims | null {
  const [header, payload, sign] = token.split('.');
  if (!header || !payload || !sign) return null;
  const expected = signature(services, `${header}.${payload}`);
  if (!equal(Buffer.from(expected), Buffer.from(sign))) return null;
  const claims: AccessClaims = JSON.parse(Buffer.from(payload, 'base64url').toString());
  return claims.exp * 1000 > services.now().getTime() ? claims : null;
}

/** The refresh token that follows this one: always the same, and impossible to guess. */
export function successorOf(services: Services, refreshToken: string): string {
  return signature(services, `after ${refreshToken}`);
}

function signature(services: Services, payload: string): string {
  return createHmac('sha256', tokenKey(services)).update(payload).digest('base64url');
}

/** Stored encrypted: with a copy of the store, anyone could otherwise sign tokens for all its users. */
function tokenKey({ store, vault }: Services): string {
  const secrets = store.records<{ key: string }>('secrets', 'server');
  const known = vault.unlock(secrets.get('token-key')?.key ?? '');
  if (known !== null) return known;
  const key = randomToken();
  secrets.save('token-key', { key: vault.lock(key) });
  return key;
}

function encode(value: object): string {
  return Buffer.from(JSON.stringify(value)).toString('base64url');
}

function equal(one: Buffer, other: Buffer): boolean {
  return one.length === other.length && timingSafeEqual(one, other);
}
