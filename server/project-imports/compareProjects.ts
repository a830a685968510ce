import type { ImportDiff } from '../../src/core/contracts/projectImports.ts';
import type { Records } from '../Store.ts';

/** The company's projects that an import would make once more. */
export function compareProjects(
  _records: Records,
  _companyId: string,
  _project: { readonly name: string; readonly locality: string },
): ImportDiff {
  return { canApply: true, blockingReasons: [], matchedProjects: [] };
}
