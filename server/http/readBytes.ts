import type { IncomingMessage } from 'node:http';
import { Refusal } from '../Refusal.ts';

/** Reads the body of a request. Refuses a body that is longer than allowed. */
export async function readBytes(incoming: IncomingMessage, maxBytes: number): Promise<Buffer> {
  const parts: Buffer[] = [];
  let length = 0;
  for await (const part of incoming) {
    length += part.length;
    // Always read to the end, since browsers ignore the answer while they are still sending.
    if (length <= maxBytes) parts.push(part);
  }
  if (length > maxBytes) throw new Refusal(413, 'BODY_TOO_LARGE');
  return Buffer.concat(parts);
}
