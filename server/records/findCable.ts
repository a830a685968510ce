import type { CableRecord } from './network.ts';
import type { ProjectRecord } from './project.ts';

/** Finds a cable that a plan refers to, also if it has been replaced or removed, or is still to be laid. */
export function findCable(project: ProjectRecord, cableId: string): CableRecord | undefined {
  return project.cables.get(cableId) ?? project.cablesOutside.get(cableId);
}
