import { cablesAt } from '../server/records/cablesAt.ts';
import type { ProjectRecord } from '../server/records/project.ts';

/** All that a crew records of the cables at an object, but for who did it and when. */
export function describeCables(project: ProjectRecord, objectId: string) {
  return cablesAt(project, objectId).map(({ cableDrumId, ends }) => ({
    cableDrumId,
    ends: ends.map(({ marker, physicalLabelInstalled, version }) => [
      marker,
      physicalLabelInstalled,
      version,
    ]),
  }));
}
