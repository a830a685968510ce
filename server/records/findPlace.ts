import type { LocationType } from '../../src/core/contracts/enumerations.ts';
import type { WorkPoint } from './findWorkObject.ts';
import type { BundleRecord, DuctRecord, KvzRecord, PopRecord, SchachtRecord } from './network.ts';
import type { ProjectRecord } from './project.ts';

/** An object with its own coordinates. Duct bundles can run past it. */
export function findPlace(
  project: ProjectRecord,
  type: LocationType,
  id: string,
): SchachtRecord | KvzRecord | PopRecord | undefined {
  if (type === 'SCHACHT') return project.schachts.get(id);
  return type === 'KVZ' ? project.kvz.get(id) : project.pops.get(id);
}

/** Id of the manhole, cabinet or POP where a cable ends. For a Muffe this is its Schacht. */
export function placeIdOf(project: ProjectRecord, point: WorkPoint): string {
  return project.muffen.get(point.id)?.schachtId ?? point.id;
}

export function findDuct(
  project: ProjectRecord,
  ductId: string | null,
): { readonly bundle: BundleRecord; readonly duct: DuctRecord } | undefined {
  for (const bundle of ductId === null ? [] : project.bundles.values()) {
    const duct = bundle.ducts.find((candidate) => candidate.id === ductId);
    if (duct !== undefined) return { bundle, duct };
  }
  return undefined;
}
