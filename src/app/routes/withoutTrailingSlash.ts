/** The path as the tables name it: "/projects/" and "/projects" are one address. */
export function withoutTrailingSlash(path: string): string {
  return path.replace(/\/+$/, '') || '/';
}
