/*
 * Decides by exact path, ignoring a trailing slash, whether the bar appears.
 */
import { withoutTrailingSlash } from '../routes/withoutTrailingSlash.ts';

const pathsWithoutBar: readonly string[] = ['/', '/home', '/login'];

export function hasStickyNav(pathname: string): boolean {
  return !pathsWithoutBar.includes(withoutTrailingSlash(pathname));
}
