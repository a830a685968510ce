import type { CableRecord } from './network.ts';
import type { ProjectRecord } from './project.ts';

/** The cable of the network that has replaced another one, possibly after several replacements. */
export function findSuccessor(project: ProjectRecord, cableId: string): CableRecord | undefined {
  for (const { cableId: replacedId, replacementId, state } of project.technicalChanges.values()) {
    if (replacedId !== cableId || replacementId === null || state !== 'APPLIED') continue;
    return project.cables.get(replacementId) ?? findSuccessor(project, replacementId);
  }
  return undefined;
}
