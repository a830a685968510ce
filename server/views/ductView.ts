import type { Microduct } from '../../src/core/contracts/bundles.ts';
import type { ProjectRecord } from '../records/project.ts';

/** A duct and the bundle that it belongs to. */
export function ductView(project: ProjectRecord, ductId: string | null) {
  for (const bundle of ductId === null ? [] : project.bundles.values()) {
    const duct = bundle.ducts.find((candidate) => candidate.id === ductId);
    if (duct === undefined) continue;
    const microduct: Microduct = {
      ...duct,
      bundleId: bundle.id,
      projectId: project.id,
      diameter: bundle.diameter,
    };
    return { microduct, bundle: { id: bundle.id, designation: bundle.designation } };
  }
  return undefined;
}
