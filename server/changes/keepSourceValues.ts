import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ProjectRecord } from '../records/project.ts';

/** What the documents said is known by the first correction; a later one changes what somebody wrote. */
export function keepSourceValues(project: ProjectRecord, objectId: string, before: FieldValues): void {
  const original = { ...before, ...project.sourceCorrections.get(objectId)?.original };
  if (Object.keys(original).length > 0) project.sourceCorrections.set(objectId, { original });
}
