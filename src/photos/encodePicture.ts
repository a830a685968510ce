import { encodeBase64 } from '../offline/vault/base64.ts';

/** Returns an image for the queue, with the size and hash by which the server checks that it arrived complete. */
export async function encodePicture(bytes: Uint8Array<ArrayBuffer>) {
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  const sha256 = Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return { data: encodeBase64(bytes), byteSize: bytes.length, sha256 };
}
