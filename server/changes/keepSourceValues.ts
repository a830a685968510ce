import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ProjectRecord } from '../records/project.ts';

/**
 * Keeps the values from the source documents. Only the first correction of a field replaces such a value, so later
 * ones are ignored.
 */
export function keepSourceValues(project: ProjectRecord, objectId: string, before: FieldValues): void {
  const original = { ...before, ...project.sourceCorrections.get(objectId)?.original };
  if (Object.keys(original).length > 0) project.sourceCorrections.set(objectId, { original });
}
