import { createHash } from 'node:crypto';

/** Returns the SHA-256 in upper case, by which imports identify their files. */
export function hashFile(bytes: Buffer): string {
  return createHash('sha256').update(bytes).digest('hex').toUpperCase();
}
