import { cablesAt } from '../server/records/cablesAt.ts';
import type { ProjectRecord } from '../server/records/project.ts';

/** Everything that a crew records about the cables at an object, except who did it and when. */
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
