/** Names one attempt to create the project, so that the service knows its repetitions. */
export function makeApplyKey(sessionId: string): string {
  // Browsers have no randomUUID on a page that came without encryption.
  const random = crypto.randomUUID?.() ?? Math.random().toString(36).slice(2);
  return `ui-apply-${sessionId.slice(0, 18)}-${random.slice(0, 12)}`;
}
