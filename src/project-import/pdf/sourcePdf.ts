import { fetchSourcePdf } from '../wizard/importClient.ts';

interface HeldPdf {
  readonly sessionId: string;
  readonly bytes: Promise<Uint8Array>;
}

/** The PDF of the open import, fetched once for all viewers. */
let held: HeldPdf | undefined;

/** Returns a copy of the PDF's bytes, since the renderer takes over the buffer that it gets. */
export async function readSourcePdf(sessionId: string): Promise<Uint8Array<ArrayBuffer>> {
  if (held?.sessionId !== sessionId) held = { sessionId, bytes: fetchSourcePdf(sessionId) };
  const asked = held;
  try {
    return new Uint8Array(await asked.bytes);
  } catch (error) {
    // A failed request is forgotten, so that a retry fetches the file again.
    if (held === asked) held = undefined;
    throw error;
  }
}

/** Frees the PDF when the user leaves its import. */
export function forgetSourcePdf(): void {
  held = undefined;
}
