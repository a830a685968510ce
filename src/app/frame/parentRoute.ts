import { withoutTrailingSlash } from '../routes/withoutTrailingSlash.ts';

/**
 * Returns the address that Back leads to if the app was opened at `path`, so that the history has no earlier page.
 */
export function parentRoute(path: string, query = ''): string {
  const here = withoutTrailingSlash(path);
  const parameters = new URLSearchParams(query);
  if (here === '/materials') return materialsParent(parameters);
  if (here === '/offline') return fieldWorkParent(parameters);
  for (const [pattern, parent] of parents) {
    if (pattern.test(here)) return here.replace(pattern, parent);
  }
  return '/home';
}

function materialsParent(parameters: URLSearchParams): string {
  const project = parameters.get('projectId');
  return project ? `/projects/${encodeURIComponent(project)}` : '/home';
}

function fieldWorkParent(parameters: URLSearchParams): string {
  const project = parameters.get('project');
  const hasRecord = ['object', 'cable', 'assignment'].some((name) => parameters.get(name));
  return project && hasRecord ? `/offline?project=${encodeURIComponent(project)}` : '/home';
}

// The first matching pattern determines the parent. $1 is the project's path, $2 the captured part of the path
// below it.
const parents: readonly (readonly [RegExp, string])[] = [
  [/^(\/projects\/[^/]+)\/kvz\/([^/]+)\/allocate(\/.+)$/, '$1/kvz/$2'],
  [/^(\/projects\/[^/]+)\/kvz\/((?!new\/)[^/]+)\/[^/]+$/, '$1/kvz/$2'],
  [/^(\/projects\/[^/]+)\/muffen\/([^/]+)\/[^/]+$/, '$1/muffen/$2'],
  [/^(\/projects\/[^/]+)\/pops\/([^/]+)\/evs\/[^/]+$/, '$1/pops/$2/evs'],
  [/^(\/projects\/[^/]+)\/pops\/([^/]+)\/[^/]+$/, '$1/pops/$2'],
  [/^(\/projects\/[^/]+)\/pops\/[^/]+$/, '$1/popEvs'],
  [/^(\/projects\/[^/]+)\/(kvz|muffen|schachts|cables|bundles|splices|documents)\/[^/]+$/, '$1/$2'],
  [/^(\/projects\/[^/]+)\/module\/[^/]+$/, '$1'],
  // "network-planning" and "splice-planning" alone show the same screens as these paths, so Back leads further up.
  [/^(\/projects\/[^/]+)\/network-planning\/(objects|kvz|muffen|popEvs)$/, '$1'],
  [/^(\/projects\/[^/]+)\/splice-planning\/[^/]+$/, '$1/network-planning/cables'],
  [/^(\/projects\/[^/]+)\/splice-planning\/([^/]+)\/.+$/, '$1/splice-planning/$2'],
  [/^(\/projects\/[^/]+)\/network-planning\/.+$/, '$1/network-planning'],
  [/^\/projects\/import\/[^/]+$/, '/projects/import'],
  [/^\/projects\/import$/, '/home'],
  [/^(\/projects\/[^/]+)\/[^/]+$/, '$1'],
  [/^\/projects\/[^/]+$/, '/projects'],
  [/^\/admin\/[^/]+$/, '/admin'],
];
