import type { CableRecord } from './network.ts';
import type { ProjectRecord } from './project.ts';

/** The cables that end at an object. */
export function cablesAt(project: ProjectRecord, objectId: string): CableRecord[] {
  return [...project.cables.values()].filter((cable) => cable.ends.some((end) => end.point.id === objectId));
}
