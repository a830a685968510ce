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

/** Where a browse category lies below a project. */
export function categoryPath(category: string): string {
  return pathByCategory.get(category) ?? category;
}
