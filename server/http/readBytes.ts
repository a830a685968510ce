import type { IncomingMessage } from 'node:http';
import { Refusal } from '../Refusal.ts';

/** The body of a request, unless it is longer than allowed. */
export async function readBytes(incoming: IncomingMessage, maxBytes: number): Promise<Buffer> {
  const parts: Buffer[] = [];
  let length = 0;
  for await (const part of incoming) {
    length += part.length;
    // Read on to the end: a browser that is still sending doesn't look at the answer.
    if (length <= maxBytes) parts.push(part);
  }
  if (length > maxBytes) throw new Refusal(413, 'BODY_TOO_LARGE');
  return Buffer.concat(parts);
}
