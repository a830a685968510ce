/**
 * A failed server request, or a local check whose message must be shown. `code` selects the text that users see.
 */
export class ApiError extends Error {
  override readonly name = 'ApiError';
  /** HTTP status of the answer; 0 if there was no answer. */
  readonly status: number;
  readonly code: string;
  /** Delay requested by the server; only after a 429. */
  readonly retryAfterMs?: number;
  /**
   * Whether the answer contained an error code. If not, a 403 or 404 may come from a gateway that doesn't know the
   * record, so no data may be discarded because of it.
   */
  readonly hasOwnCode: boolean;
  /** Error message written by the server. Only the project import shows it, since it names the affected objects. */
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
