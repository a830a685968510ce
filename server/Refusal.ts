/** An answer that says no. Thrown anywhere while a request is handled; nothing may be changed before it. */
export class Refusal extends Error {
  readonly status: number;
  readonly code: string;
  readonly retryAfterSeconds: number | undefined;
  /** For people, in their language, where the code alone doesn't say enough. */
  readonly explanation: string | undefined;

  constructor(status: number, code: string, retryAfterSeconds?: number, explanation?: string) {
    super(code);
    this.status = status;
    this.code = code;
    this.retryAfterSeconds = retryAfterSeconds;
    this.explanation = explanation;
  }
}

/** A record that a request names, or 404. */
export function found<Thing>(thing: Thing | null | undefined): Thing {
  if (thing === null || thing === undefined) throw new Refusal(404, 'NOT_FOUND');
  return thing;
}

/** The version after a write; refuses one that is based on an older state than the stored one. */
export function nextVersion(stored: number, sent: number): number {
  if (stored !== sent) throw new Refusal(409, 'STALE_WRITE');
  return stored + 1;
}
