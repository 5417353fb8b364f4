import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';

export interface Vault {
  lock(secret: string): string;
  /** Null if it was encrypted with another key, or was modified. */
  unlock(locked: string): string | null;
}

/**
 * Encrypts values that must not be in the database in plain text. The key is in a separate file beside
 * the database, so that a copy of the database alone reveals nothing.
 */
export function openVault(databaseFile: string): Vault {
  const key = databaseFile === ':memory:' ? randomBytes(32) : keyFrom(`${databaseFile}.key`);
  return {
    lock(secret) {
      const start = randomBytes(12);
      const cipher = createCipheriv('aes-256-gcm', key, start);
      const text = Buffer.concat([cipher.update(secret, 'utf8'), cipher.final()]);
      return Buffer.concat([start, cipher.getAuthTag(), text]).toString('base64');
    },
    unlock(locked) {
      const bytes = Buffer.from(locked, 'base64');
      try {
        const cipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(0, 12));
        cipher.setAuthTag(bytes.subarray(12, 28));
        return cipher.update(bytes.subarray(28), undefined, 'utf8') + cipher.final('utf8');
      } catch {
        return null;
      }
    },
  };
}

function keyFrom(file: string): Buffer {
  if (!existsSync(file)) writeFileSync(file, randomBytes(32), { mode: 0o600, flag: 'wx' });
  return readFileSync(file);
}
