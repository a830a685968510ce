import { fetchSourcePdf } from '../wizard/importClient.ts';

interface HeldPdf {
  readonly sessionId: string;
  readonly bytes: Promise<Uint8Array>;
}

/** Fetched once for all viewers of the open import. */
let held: HeldPdf | undefined;

/** A copy of the source PDF's bytes: the renderer keeps what it is given. */
export async function readSourcePdf(sessionId: string): Promise<Uint8Array<ArrayBuffer>> {
  if (held?.sessionId !== sessionId) held = { sessionId, bytes: fetchSourcePdf(sessionId) };
  const asked = held;
  try {
    return new Uint8Array(await asked.bytes);
  } catch (error) {
    // Whoever tries again fetches it anew.
    if (held === asked) held = undefined;
    throw error;
  }
}

/** Once the import is left. */
export function forgetSourcePdf(): void {
  held = undefined;
}
