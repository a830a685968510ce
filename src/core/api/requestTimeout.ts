/** The default timeout. Without it, a phone with a signal but no data would wait for minutes. */
export const REQUEST_TIMEOUT_MS = 12_000;

/** For requests that take the server long to process: an upload, import, analysis, backup, report or map. */
export const LONG_REQUEST_TIMEOUT_MS = 120_000;

/** Speed of the slowest connection on which an upload still finishes before its timeout. */
export const SLOWEST_UPLOAD_BYTES_PER_MS = 50;
