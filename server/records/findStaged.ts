import type { TechnicalChangeRecord } from './corrections.ts';
import type { ProjectRecord } from './project.ts';

/** The technical change that is being prepared for a cable. */
export function findStaged(project: ProjectRecord, cableId: string): TechnicalChangeRecord | undefined {
  return [...project.technicalChanges.values()].find(
    (staged) => staged.cableId === cableId && staged.state === 'DRAFT',
  );
}
