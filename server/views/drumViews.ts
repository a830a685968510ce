import type { PackageDrum } from '../../src/core/contracts/offlinePackage.ts';
import type { CompanyRecord } from '../records/people.ts';
import type { Store } from '../Store.ts';
import { measureCable } from './cableView.ts';

/** The company's drums; what is left on them follows from the cables of all its projects. */
export function drumViews(store: Store, company: CompanyRecord): PackageDrum[] {
  const used = new Map<string, number>();
  for (const project of store.records.projects.values()) {
    if (project.companyId !== company.id) continue;
    // A cable that was replaced has used up its length all the same.
    for (const cable of [...project.cables.values(), ...project.cablesOutside.values()]) {
      if (cable.cableDrumId === null) continue;
      used.set(cable.cableDrumId, (used.get(cable.cableDrumId) ?? 0) + (measureCable(cable) ?? 0));
    }
  }
  return [...company.drums.values()].map(({ id, drumNumber, rezizCount, status, initialMeters }) => ({
    id,
    drumNumber,
    rezizCount,
    status,
    remainingMeters: initialMeters - (used.get(id) ?? 0),
  }));
}
