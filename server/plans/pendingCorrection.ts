/*
 * Handles a correction to an Evs or a Muffe that a plan holds back until it comes into force. The
 * freshness check compares the recorded former values with the object; applying writes the new
 * values, raises the object's version and logs both sets. Applying makes no such comparison
 * itself, so the check has to come first.
 */
import { z } from 'zod';
import { note, uuid } from '../../src/core/contracts/fields.ts';
import type { Change } from '../Change.ts';
import { logActivity } from '../changes/logActivity.ts';
import { found } from '../Refusal.ts';
import type { PendingCorrectionRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/**
 * A correction may name just some of these fields. Any other key makes parsing throw, before
 * Object.assign has touched the object.
 */
const EvsCorrection = z.strictObject({ number: z.int().min(1), note }).partial();
const MuffeCorrection = z.strictObject({ schachtId: uuid }).partial();

/** Whether the object still has the values that the correction was decided on. */
export function isCorrectionFresh(
  project: ProjectRecord,
  { kind, objectId, before }: PendingCorrectionRecord,
): boolean {
  const object = (kind === 'Evs' ? project.evs : project.muffen).get(objectId);
  // For a missing object the map is empty, so a recorded former value finds no match.
  const values = new Map<string, unknown>(Object.entries(object ?? {}));
  return Object.entries(before).every(([field, value]) => values.get(field) === value);
}

/** The plan that counts on the new values comes into force, so the object takes them. */
export function applyCorrection(
  project: ProjectRecord,
  change: Change,
  { kind, objectId, before, changes: after }: PendingCorrectionRecord,
): void {
  if (kind === 'Evs') {
    const evs = found(project.evs.get(objectId));
    Object.assign(evs, EvsCorrection.parse(after));
    evs.version += 1;
  } else {
    const muffe = found(project.muffen.get(objectId));
    Object.assign(muffe, MuffeCorrection.parse(after), { updatedAt: change.at });
    muffe.version += 1;
  }
  logActivity(project, change, 'TECHNICAL_REVISION_APPLIED', kind, objectId, { before, after });
}
