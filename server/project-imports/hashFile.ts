import { createHash } from 'node:crypto';

/** SHA-256 in upper case, as imports tell their files by. */
export function hashFile(bytes: Buffer): string {
  return createHash('sha256').update(bytes).digest('hex').toUpperCase();
}
