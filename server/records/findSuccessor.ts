import type { CableRecord } from './network.ts';
import type { ProjectRecord } from './project.ts';

/** The cable that lies there now in place of a replaced one, however often it has been replaced. */
export function findSuccessor(project: ProjectRecord, cableId: string): CableRecord | undefined {
  for (const { cableId: replacedId, replacementId, state } of project.technicalChanges.values()) {
    if (replacedId !== cableId || replacementId === null || state !== 'APPLIED') continue;
    return project.cables.get(replacementId) ?? findSuccessor(project, replacementId);
  }
  return undefined;
}
