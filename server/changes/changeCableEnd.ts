import type { CableEndInput } from '../../src/core/contracts/cables.ts';
import type { Change } from '../Change.ts';
import { nextVersion } from '../Refusal.ts';
import { findDirectionOfEnd } from '../records/findDirectionOfEnd.ts';
import { findWorkObject } from '../records/findWorkObject.ts';
import type { CableEndRecord, CableRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkDuct } from './checkDuct.ts';
import { logActivity } from './logActivity.ts';
import { writeFields } from './writeFields.ts';

/**
 * Writes marker, label, drum and duct of a cable end. If a Muffe is at this end, the version of its direction also
 * increases by exactly one: devices rely on that for their queued operations.
 */
export function changeCableEnd(
  project: ProjectRecord,
  cable: CableRecord,
  end: CableEndRecord,
  change: Change,
  { version, cableDrumId, markerIssue, ...fields }: CableEndInput,
): void {
  const next = nextVersion(end.version, version);
  checkDuct(project, fields.microductId, end.point);
  end.version = next;
  // An empty text means no fault. It must become null, since any other value suspends the calculation of the
  // length.
  const issue = markerIssue === '' ? null : markerIssue;
  const { before, after } = writeFields(end, change, { ...fields, markerIssue: issue });
  if (cableDrumId !== undefined) cable.cableDrumId = cableDrumId;
  cable.updatedAt = change.at;
  const object = findWorkObject(project, end.point);
  if (object !== undefined) object.updatedAt = change.at;
  const direction = findDirectionOfEnd(project, cable, end);
  if (direction !== undefined) {
    direction.version += 1;
    direction.updatedAt = change.at;
    direction.updatedById = change.userId;
  }
  // Logs the place of the work, since the end may be moved later.
  const changes = { side: end.side, pointId: end.point.id, before, after };
  logActivity(project, change, 'CABLE_END_UPDATED', 'CableConnection', cable.id, changes);
}
