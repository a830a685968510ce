/** A failed server request, or a local check whose message must show. Its code picks the text that users read. */
export class ApiError extends Error {
  override readonly name = 'ApiError';
  /** The answer's HTTP status; 0 when no answer came. */
  readonly status: number;
  readonly code: string;
  /** How long the server asked to wait; only after a 429. */
  readonly retryAfterMs?: number;
  /**
   * False when the code was filled in because the answer named none: a bare 403 or 404 can come from a gateway
   * that knows nothing of the record, so nothing may be given up for it.
   */
  readonly hasOwnCode: boolean;
  /** What the server says of it in its own words. Only screens that have no text for a code show it. */
  readonly serverMessage?: string;

  constructor(
    status: number,
    code: string,
    retryAfterMs?: number,
    hasOwnCode = true,
    serverMessage?: string,
  ) {
    super(code);
    this.status = status;
    this.code = code;
    if (retryAfterMs !== undefined) this.retryAfterMs = retryAfterMs;
    this.hasOwnCode = hasOwnCode;
    if (serverMessage !== undefined) this.serverMessage = serverMessage;
  }
}
