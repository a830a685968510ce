/** Returns an idempotency key for creating the project, so that the service recognises a repeated request. */
export function makeApplyKey(sessionId: string): string {
  // Browsers offer `randomUUID` only on pages loaded over HTTPS.
  const random = crypto.randomUUID?.() ?? Math.random().toString(36).slice(2);
  return `ui-apply-${sessionId.slice(0, 18)}-${random.slice(0, 12)}`;
}
