/*
 * Hashes passwords with scrypt and a random salt per password, stored together as "salt.key" in
 * base64url.
 */
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';

const derive = promisify<string, Buffer, number, Buffer>(scrypt);
const keyLength = 32;

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  const key = await derive(password, salt, keyLength);
  return `${salt.toString('base64url')}.${key.toString('base64url')}`;
}

export async function isPasswordOf(hash: string, password: string): Promise<boolean> {
  // The dot can't occur in base64url, so it separates the two parts unambiguously. The salt is
  // needed again to derive the same key.
  const [salt = '', key = ''] = hash.split('.').map((part) => Buffer.from(part, 'base64url'));
  return timingSafeEqual(await derive(password, Buffer.from(salt), keyLength), Buffer.from(key));
}
