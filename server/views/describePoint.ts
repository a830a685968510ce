/*
 * Gives the three kinds of network point one common shape. A point whose record is missing still
 * gets a description, with its id and type but without a place, so callers need no check of their
 * own.
 */
import type { EndpointType } from '../../src/core/contracts/enumerations.ts';
import type { WorkPoint } from '../records/findWorkObject.ts';
import type { ProjectRecord } from '../records/project.ts';

export interface PointDescription {
  readonly id: string;
  readonly type: EndpointType;
  readonly label: string;
  readonly address: string;
  readonly latitude: number | null;
  readonly longitude: number | null;
}

/** An object's name and place, as all answers show them. A Muffe has the coordinates of its Schacht. */
export function describePoint(project: ProjectRecord, { kind, id }: WorkPoint): PointDescription {
  // Spread first as the default. `pickPlace` returns undefined for a missing record, which spreads
  // to nothing and leaves these values in force.
  const nowhere = { address: '', latitude: null, longitude: null };
  if (kind === 'Kvz') {
    const kvz = project.kvz.get(id);
    return { ...nowhere, ...pickPlace(kvz), id, type: 'KVZ', label: kvz?.number ?? '' };
  }
  if (kind === 'Pop') {
    const pop = project.pops.get(id);
    return { ...nowhere, ...pickPlace(pop), id, type: 'POP', label: pop?.designation ?? '' };
  }
  // Any kind not handled above ends here as a Muffe. The label joins both names, so Schacht 12
  // with Muffe M3 gives "12 · M3".
  const muffe = project.muffen.get(id);
  const schacht = muffe && project.schachts.get(muffe.schachtId);
  const label = `${schacht?.number ?? ''} · ${muffe?.designation ?? ''}`;
  return { ...nowhere, ...pickPlace(schacht), id, type: 'MUFFE', label };
}

interface Place {
  readonly address: string | null;
  readonly latitude: number | null;
  readonly longitude: number | null;
}

/**
 * Picks just the fields of a place, so that spreading the result can't bring other fields of the
 * record into an answer. A null address becomes an empty text, while coordinates may stay null.
 */
function pickPlace(place: Place | undefined) {
  if (place === undefined) return undefined;
  return { address: place.address ?? '', latitude: place.latitude, longitude: place.longitude };
}
