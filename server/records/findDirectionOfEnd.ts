import type { CableEndRecord, CableRecord, DirectionRecord } from './network.ts';
import type { ProjectRecord } from './project.ts';

/** The direction that belongs to a cable's end. Undefined if the cable doesn't end in a Muffe there. */
export function findDirectionOfEnd(
  project: ProjectRecord,
  cable: CableRecord,
  end: CableEndRecord,
): DirectionRecord | undefined {
  const muffe = end.point.kind === 'Muffe' ? project.muffen.get(end.point.id) : undefined;
  return muffe?.works.find((direction) => direction.cableId === cable.id);
}
