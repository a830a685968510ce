const hubPaths: ReadonlySet<string> = new Set([
  '/',
  '/home',
  '/materials',
  '/cloud-storage',
  '/tasks',
  '/projects',
  '/projects/import',
  '/more',
  '/settings',
]);
const onlineSections: ReadonlySet<string> = new Set(['manage', 'network-planning', 'splice-planning']);

/** Whether the screen at `path` also works with the device's data. `path` must not have a trailing slash. */
export function isOfflineCapablePath(path: string): boolean {
  return (
    hubPaths.has(path) ||
    /^\/projects\/import\/[^/]+$/.test(path) ||
    /^\/browse\/[^/]+$/.test(path) ||
    /^\/projects\/[^/]+\/module\/[^/]+$/.test(path) ||
    isProjectPage(path) ||
    /^\/projects\/[^/]+\/(kvz|muffen|pops)\/(?!new(\/|$))[^/]+(\/[^/]+)?$/.test(path) ||
    /^\/projects\/[^/]+\/(cables|splices)\/(?!new$)[^/]+$/.test(path)
  );
}

function isProjectPage(path: string): boolean {
  const lastSegment = path.slice(path.lastIndexOf('/') + 1);
  return (
    /^\/projects\/[^/]+(\/[^/]+)?$/.test(path) && !path.includes('/new') && !onlineSections.has(lastSegment)
  );
}
