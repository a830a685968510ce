/**
 * Resolves after 600 ms, like a server that takes its time.
 */
export function waitForServer(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, 600));
}
