import type { CableEndRecord, CableRecord } from './network.ts';

/** Where a cable leads, seen from an object that it ends at. */
export function oppositePoint({ ends: [a, b] }: CableRecord, objectId: string): CableEndRecord['point'] {
  return a.point.id === objectId ? b.point : a.point;
}
