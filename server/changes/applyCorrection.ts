/*
 * Turns a stored correction into an ordinary change of an EVS or a Muffe, then logs it with the
 * values before and after.
 */
import { z } from 'zod';
import { uuid } from '../../src/core/contracts/fields.ts';
import { EvsUpdateInput } from '../../src/core/contracts/pops.ts';
import type { Change } from '../Change.ts';
import { found } from '../Refusal.ts';
import type { PendingCorrectionRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { changeEvs } from './changeEvs.ts';
import { moveMuffe } from './changeMuffe.ts';
import { keepSourceValues } from './keepSourceValues.ts';
import { logActivity } from './logActivity.ts';

/**
 * Strict, so a stored correction with any other key fails to parse instead of being partly
 * applied.
 */
const MuffeCorrection = z.strictObject({ schachtId: uuid });

/** Writes a correction that waited for the approval of the plan that relies on it. */
export function applyCorrection(
  project: ProjectRecord,
  change: Change,
  { kind, objectId, before, changes: after, isSourceCorrection }: PendingCorrectionRecord,
): void {
  if (kind === 'Evs') {
    const evs = found(project.evs.get(objectId));
    const { version, number, note } = evs;
    // The current values come first and the correction overrides them, so one that holds only a
    // number keeps the note. The version is the record's own, as the correction was stored without
    // the user's current one.
    changeEvs(project, evs, EvsUpdateInput.parse({ version, number, note, ...after }));
  } else {
    const muffe = found(project.muffen.get(objectId));
    const { version } = muffe;
    moveMuffe(project, muffe, change, { version, ...MuffeCorrection.parse(after) });
  }
  if (isSourceCorrection) keepSourceValues(project, objectId, before);
  logActivity(project, change, 'TECHNICAL_REVISION_APPLIED', kind, objectId, { before, after });
}
