export interface ShellRequest {
  readonly method: string;
  readonly url: string;
  readonly mode: string;
}

/**
 * How a request is answered: by the browser as usual, with the page (from the network if possible), or with the
 * stored copy of one of the application's files.
 */
export type ShellAnswer = 'browser' | 'page' | 'stored file';

export function chooseShellAnswer(
  { method, url, mode }: ShellRequest,
  origin: string,
  shellPaths: ReadonlySet<string>,
): ShellAnswer {
  const { origin: askedOrigin, pathname } = new URL(url);
  const isForeign = method !== 'GET' || askedOrigin !== origin;
  if (isForeign || pathname.startsWith('/api/') || pathname.endsWith('.pdf')) return 'browser';
  if (mode === 'navigate') return 'page';
  return shellPaths.has(pathname) ? 'stored file' : 'browser';
}
