/** Normalizes a path, since "/projects/" and "/projects" are the same address. */
export function withoutTrailingSlash(path: string): string {
  return path.replace(/\/+$/, '') || '/';
}
