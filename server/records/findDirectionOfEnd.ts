import type { CableEndRecord, CableRecord, DirectionRecord } from './network.ts';
import type { ProjectRecord } from './project.ts';

/** The direction of the Muffe in which a cable ends, if it ends in one. */
export function findDirectionOfEnd(
  project: ProjectRecord,
  cable: CableRecord,
  end: CableEndRecord,
): DirectionRecord | undefined {
  const muffe = end.point.kind === 'Muffe' ? project.muffen.get(end.point.id) : undefined;
  return muffe?.works.find((direction) => direction.cableId === cable.id);
}
