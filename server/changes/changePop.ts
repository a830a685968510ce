/*
 * Changes the data of a PoP and records whether its installation is completed. The two use
 * separate versions, so ticking the installation doesn't make an open edit of the other fields
 * outdated. Only the installation is logged here.
 */
import type { PopUpdateInput } from '../../src/core/contracts/pops.ts';
import type { Change } from '../Change.ts';
import { nextVersion } from '../Refusal.ts';
import type { PopRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkNameFree } from './checkNameFree.ts';
import { logActivity } from './logActivity.ts';
import { writeFields } from './writeFields.ts';

export function changePop(
  project: ProjectRecord,
  pop: PopRecord,
  change: Change,
  { version, ...fields }: PopUpdateInput,
): void {
  const next = nextVersion(pop.version, version);
  const designations = [...project.pops.values()].map(({ designation }) => designation);
  // The list includes the PoP's own designation, which is why the current one is passed as well.
  // The version is assigned after this check, so a refused name changes nothing.
  checkNameFree(designations, fields.designation, pop.designation);
  pop.version = next;
  writeFields(pop, change, fields);
}

export function setPopInstallation(
  project: ProjectRecord,
  pop: PopRecord,
  change: Change,
  input: { readonly completed: boolean; readonly version: number },
): void {
  pop.installationVersion = nextVersion(pop.installationVersion, input.version);
  const changes = writeFields(pop, change, { installationCompleted: input.completed });
  logActivity(project, change, 'CHECKLIST_UPDATED', 'Pop', pop.id, changes);
}
