const pathByCategory: ReadonlyMap<string, string> = new Map([
  ['splice', 'splices'],
  ['access', 'members'],
  ['pdf', 'documents'],
  ['fibers', 'planning'],
  ['audit', 'history'],
  ['settings', 'projectSettings'],
  ['networkPlanning', 'network-planning'],
  ['advanced', 'network-planning/advanced'],
]);

/** Returns the path of a category, relative to the project's path. */
export function categoryPath(category: string): string {
  return pathByCategory.get(category) ?? category;
}
