import type { CableRecord } from './network.ts';
import type { ProjectRecord } from './project.ts';

/** A cable that a plan names: of the network, to be laid by a technical change, or replaced by one. */
export function findCable(project: ProjectRecord, cableId: string): CableRecord | undefined {
  return project.cables.get(cableId) ?? project.cablesOutside.get(cableId);
}
