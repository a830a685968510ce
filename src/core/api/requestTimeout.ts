/** A phone with a signal but no data would wait for minutes. */
export const REQUEST_TIMEOUT_MS = 12_000;
