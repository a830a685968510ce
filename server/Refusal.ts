/** An error answer. May be thrown anywhere in a request handler, but only before any record is changed. */
export class Refusal extends Error {
  readonly status: number;
  readonly code: string;
  readonly retryAfterSeconds: number | undefined;
  /** A text for the user, in the user's language, for codes that don't say enough. */
  readonly explanation: string | undefined;

  constructor(status: number, code: string, retryAfterSeconds?: number, explanation?: string) {
    super(code);
    this.status = status;
    this.code = code;
    this.retryAfterSeconds = retryAfterSeconds;
    this.explanation = explanation;
  }
}

/** Returns the record that a request names, or refuses with 404 if it doesn't exist. */
export function found<Thing>(thing: Thing | null | undefined): Thing {
  if (thing === null || thing === undefined) throw new Refusal(404, 'NOT_FOUND');
  return thing;
}

/** Returns the version after a write. Refuses a write that is based on any version but the stored one. */
export function nextVersion(stored: number, sent: number): number {
  if (stored !== sent) throw new Refusal(409, 'STALE_WRITE');
  return stored + 1;
}
