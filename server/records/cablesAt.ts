import type { CableRecord } from './network.ts';
import type { ProjectRecord } from './project.ts';

/** The cables of the network that end at an object. */
export function cablesAt(project: ProjectRecord, objectId: string): CableRecord[] {
  return [...project.cables.values()].filter((cable) => endsAt(cable, objectId));
}

/** Includes cables outside the network: removed, replaced, or still to be laid. */
export function cablesEverAt(project: ProjectRecord, objectId: string): CableRecord[] {
  const outside = [...project.cablesOutside.values()].filter((cable) => endsAt(cable, objectId));
  return [...cablesAt(project, objectId), ...outside];
}

function endsAt({ ends }: CableRecord, objectId: string): boolean {
  return ends.some(({ point }) => point.id === objectId);
}
