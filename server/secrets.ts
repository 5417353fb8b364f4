import { createHash, createHmac, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import type { Store } from './store.ts';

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

/** What the store keeps of a token, so that a copy of it signs nobody in. */
export function digestOf(token: string): string {
  return createHash('sha256').update(token).digest('hex');
}

export interface AccessClaims {
  sub: string;
  /** The sign-in this token belongs to. */
  sid: string;
  /** Seconds since the epoch. */
  exp: number;
  /** Makes two tokens of the same second differ. */
  jti: string;
}

export function signAccessToken(store: Store, claims: AccessClaims): string {
  const payload = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`;
  return `${payload}.${signature(store, payload)}`;
}

/** Gives what a token claims, or null when this server did not sign it or it has expired. */
export function readAccessToken(store: Store, token: string, now: Date): AccessClaims | null {
  const [header, payload, sign] = token.split('.');
  if (!header || !payload || !sign) return null;
  if (!equal(Buffer.from(signature(store, `${header}.${payload}`)), Buffer.from(sign))) return null;
  const claims: AccessClaims = JSON.parse(Buffer.from(payload, 'base64url').toString());
  return claims.exp * 1000 > now.getTime() ? claims : null;
}

function signature(store: Store, payload: string): string {
  const settings = store.records<{ key: string }>('secrets', 'server');
  const { key } =
    settings.get('token-key') ??
    settings.save('token-key', { key: randomBytes(32).toString('hex') });
  return createHmac('sha256', key).update(payload).digest('base64url');
}

function encode(value: object): string {
  return Buffer.from(JSON.stringify(value)).toString('base64url');
}

function equal(one: Buffer, other: Buffer): boolean {
  return one.length === other.length && timingSafeEqual(one, other);
}
