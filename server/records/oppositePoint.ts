import type { CableEndRecord, CableRecord } from './network.ts';

/** The object at the other end of a cable. */
export function oppositePoint({ ends: [a, b] }: CableRecord, objectId: string): CableEndRecord['point'] {
  return a.point.id === objectId ? b.point : a.point;
}
