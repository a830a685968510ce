import type { CableDrum, DrumUsage } from '../../src/core/contracts/materials.ts';
import type { PackageDrum } from '../../src/core/contracts/offlinePackage.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { findSuccessor } from '../records/findSuccessor.ts';
import { nameCable } from '../records/nameCable.ts';
import type { CableRecord } from '../records/network.ts';
import type { CompanyRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { measureCable } from './cableView.ts';

const lowStock = 150;

/** The company's drums in the shape of offline packages. */
export function drumViews(store: Store, company: CompanyRecord): PackageDrum[] {
  return drumsInStock(store, company, null).map(
    ({ id, drumNumber, rezizCount, status, remainingMeters }) => ({
      id,
      drumNumber,
      rezizCount,
      status,
      remainingMeters,
    }),
  );
}

/** The company's drums. Their remaining length follows from the cables of all projects, also in the trash. */
export function drumsInStock(store: Store, company: CompanyRecord, projectId: string | null): CableDrum[] {
  const usagesByDrum = new Map<string, DrumUsage[]>();
  for (const project of companyProjects(store, company)) {
    // Cables that were replaced or removed have used up their length all the same.
    for (const cable of [...project.cables.values(), ...project.cablesOutside.values()]) {
      if (cable.cableDrumId === null) continue;
      const usages = usagesByDrum.get(cable.cableDrumId) ?? [];
      usagesByDrum.set(cable.cableDrumId, usages);
      usages.push(usageView(project, cable, projectId));
    }
  }
  const drums = [...company.drums.values()].filter(({ removedAt }) => removedAt === undefined);
  return drums.map(({ createdAt: _, ...drum }) => {
    const usages = usagesByDrum.get(drum.id) ?? [];
    const usedMeters = sumMeters(usages.map(({ meters }) => meters));
    const remainingMeters = sumMeters([drum.initialMeters, -usedMeters]);
    return {
      ...drum,
      usedMeters,
      remainingMeters,
      isLowStock: remainingMeters <= lowStock,
      isOverdrawn: remainingMeters < 0,
      usages,
    };
  });
}

export function companyProjects(store: Store, company: CompanyRecord): ProjectRecord[] {
  return [...store.records.projects.values()]
    .filter(({ companyId }) => companyId === company.id)
    .sort((a, b) => naturalCompare(a.name, b.name));
}

/** Rounded to the six decimals that markers can have, to avoid floating-point noise. */
export function sumMeters(meters: readonly number[]): number {
  return Number(meters.reduce((sum, length) => sum + length, 0).toFixed(6));
}

function usageView(project: ProjectRecord, cable: CableRecord, projectId: string | null): DrumUsage {
  // A marker that is reported as wrong can't be used to measure.
  const [markerA = null, markerB = null] = cable.ends.map(({ marker, markerIssue }) =>
    markerIssue === null ? marker : null,
  );
  return {
    projectId: project.id,
    projectName: project.name,
    // A replaced cable has no page, so link to the cable that replaced it.
    cableId: findSuccessor(project, cable.id)?.id ?? cable.id,
    cableName: nameCable(cable),
    markerA,
    markerB,
    meters: measureCable(cable) ?? 0,
    inFilteredProject: project.id === projectId,
  };
}
