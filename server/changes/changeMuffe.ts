/*
 * Changes a Muffe and its directions, the entries in works that each stand for one cable at the
 * Muffe. The name and Schacht share one version, while the cassettes, the confirmation of the
 * directions and each direction have their own. checkMove and checkMuffeName change nothing, so
 * they can also be called before a change to find out whether it would be refused. Values that a
 * cable or an approved plan determines can't be overwritten here.
 */
import type { MuffeChecklistCode } from '../../src/core/contracts/enumerations.ts';
import type { ChecklistItemInput } from '../../src/core/contracts/kvz.ts';
import type {
  DirectionsConfirmationInput,
  MuffeCassettesInput,
  MuffeRenameInput,
} from '../../src/core/contracts/muffe.ts';
import type { Change } from '../Change.ts';
import { foreseeEnds } from '../plans/networkFor.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { findActivePlan } from '../records/findPlan.ts';
import type { DirectionRecord, MuffeRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkDuctReaches } from './checkDuct.ts';
import { checkNameFree } from './checkNameFree.ts';
import { logActivity } from './logActivity.ts';
import { tickItem } from './tickItem.ts';
import { writeFields } from './writeFields.ts';

export function renameMuffe(
  project: ProjectRecord,
  muffe: MuffeRecord,
  change: Change,
  { version, designation }: MuffeRenameInput,
): void {
  const next = nextVersion(muffe.version, version);
  // Checked before the version is assigned, so that a refused name leaves the Muffe as it was.
  checkMuffeName(project, muffe.schachtId, designation, muffe);
  muffe.version = next;
  const changes = writeFields(muffe, change, { designation });
  logActivity(project, change, 'MUFFE_UPDATED', 'Muffe', muffe.id, changes);
}

/** Moves a Muffe to another Schacht. The ducts of its cables must run past that Schacht. */
export function moveMuffe(
  project: ProjectRecord,
  muffe: MuffeRecord,
  change: Change,
  { version, schachtId }: { readonly version: number; readonly schachtId: string },
): void {
  const next = nextVersion(muffe.version, version);
  checkMove(project, muffe, schachtId);
  muffe.version = next;
  writeFields(muffe, change, { schachtId });
}

/**
 * Throws if the Muffe can't stand in the given Schacht, and otherwise does nothing. The Schacht
 * must exist, the name must be free there, and the duct of every end at this Muffe must reach it.
 */
export function checkMove(project: ProjectRecord, muffe: MuffeRecord, schachtId: string): void {
  found(project.schachts.get(schachtId));
  checkMuffeName(project, schachtId, muffe.designation, muffe);
  // The ends from foreseeEnds are checked together with those of the existing cables, so a move
  // can also fail because of an end that no cable record has yet.
  const ends = [...cablesAt(project, muffe.id).flatMap((cable) => cable.ends), ...foreseeEnds(project)];
  for (const { point, microductId } of ends) {
    // A cable also has ends at other places. Their ducts don't matter for this move.
    if (point.id === muffe.id) checkDuctReaches(project, microductId, schachtId);
  }
}

/** Refuses a name that another Muffe in the same Schacht has. */
export function checkMuffeName(
  project: ProjectRecord,
  schachtId: string,
  designation: string,
  owner?: MuffeRecord,
): void {
  // Names only have to differ within one Schacht, so two Muffen in different ones may share a
  // name. The owner is left out, or keeping its own name would count as a duplicate.
  const neighbours = [...project.muffen.values()].filter(
    (muffe) => muffe !== owner && muffe.schachtId === schachtId,
  );
  checkNameFree(
    neighbours.map((muffe) => muffe.designation),
    designation,
  );
}

export function tickMuffeItem(
  project: ProjectRecord,
  muffe: MuffeRecord,
  change: Change,
  code: MuffeChecklistCode,
  input: ChecklistItemInput,
): void {
  // The version in the input is that of the item, not of the Muffe. A code that isn't in the
  // checklist is handled by found.
  tickItem(found(muffe.checklist.find((item) => item.code === code)), change, input);
  muffe.updatedAt = change.at;
  const changes = { code, after: { completed: input.completed } };
  logActivity(project, change, 'MUFFE_CHECKLIST_UPDATED', 'Muffe', muffe.id, changes);
}

export function chooseMuffeCassettes(
  project: ProjectRecord,
  muffe: MuffeRecord,
  change: Change,
  { version, ...choice }: MuffeCassettesInput,
): void {
  // This counter is separate from the Muffe's version, so choosing cassettes doesn't make an open
  // rename outdated.
  muffe.cassettesVersion = nextVersion(muffe.cassettesVersion, version);
  const changes = writeFields(muffe, change, choice);
  logActivity(project, change, 'CASSETTES_UPDATED', 'Muffe', muffe.id, changes);
}

/** Records whether somebody has confirmed that the list of cables ending at the Muffe is complete. */
export function confirmDirections(
  project: ProjectRecord,
  muffe: MuffeRecord,
  change: Change,
  { version, confirmed }: DirectionsConfirmationInput,
): void {
  const next = nextVersion(muffe.confirmationVersion, version);
  // An empty list can't be confirmed, but a confirmation can be withdrawn even if no directions
  // are left.
  if (confirmed && muffe.works.length === 0) throw new Refusal(409, 'DIRECTIONS_REQUIRED');
  muffe.confirmationVersion = next;
  const changes = writeFields(muffe, change, { connectionsConfirmed: confirmed });
  // Time and user describe the current confirmation, so both are cleared when it is withdrawn.
  muffe.confirmedAt = confirmed ? change.at : null;
  muffe.confirmedById = confirmed ? change.userId : null;
  logActivity(project, change, 'CONNECTIONS_CONFIRMED', 'Muffe', muffe.id, changes);
}

/** Withdraws the confirmation, since the confirmed list is wrong once a cable was added or removed. */
export function reopenDirections(muffe: MuffeRecord): void {
  // Without this return, every added or removed cable would raise the version even if there is
  // nothing to withdraw.
  if (!muffe.connectionsConfirmed) return;
  muffe.connectionsConfirmed = false;
  // The version rises without a user's input. If it goes from 4 to 5, a form that was opened at 4
  // is outdated and can't confirm the old list again.
  muffe.confirmationVersion += 1;
}

/**
 * Changes fields of one direction. Refuses values that come from its cable or from the plan in force. The label is
 * also written to the cable's end.
 */
export function changeDirection(
  project: ProjectRecord,
  muffe: MuffeRecord,
  direction: DirectionRecord,
  change: Change,
  { version, ...fields }: Partial<DirectionFields> & { readonly version: number },
): void {
  const next = nextVersion(direction.version, version);
  const cable = found(project.cables.get(direction.cableId));
  // Without an active plan this is undefined, and legacySpliced may be changed by hand. With one,
  // only the cables in that plan are locked.
  const isPlanned = findActivePlan(project, muffe.id)?.cables.some(({ cableId }) => cableId === cable.id);
  if (isPlanned && fields.legacySpliced !== undefined) {
    throw new Refusal(409, 'SPLICE_PLAN_CONTROLS_COMPLETION');
  }
  // A cable with a rezizCount gets its length from its markers, so a typed length is refused.
  // Without one, the length can be entered here.
  const isPhysical = cable.rezizCount !== null;
  if (isPhysical && fields.cableLength !== undefined) throw new Refusal(409, 'MARKERS_REQUIRED');
  // Assigned only after both refusals, so that a refused change doesn't use up the version.
  direction.version = next;
  const changes = { workId: direction.id, ...writeFields(direction, change, fields) };
  direction.updatedById = change.userId;
  const end = cable.ends.find(({ point }) => point.id === muffe.id);
  // The label state exists twice for such a cable, on the direction and on the cable's end at this
  // Muffe. Both are written together, or they would disagree. The other end of the cable keeps its
  // own state.
  if (isPhysical && end !== undefined && fields.cableLabelInstalled !== undefined) {
    // The end has its own version. Raising it makes edits outdated that were started from the old
    // label state.
    end.version += 1;
    writeFields(end, change, { physicalLabelInstalled: fields.cableLabelInstalled });
  }
  muffe.updatedAt = change.at;
  logActivity(project, change, 'CABLE_WORK_UPDATED', 'Muffe', muffe.id, changes);
}

/**
 * The fields that changeDirection accepts. The cable isn't among them, so a direction can't be
 * switched to another cable this way.
 */
type DirectionFields = Pick<
  DirectionRecord,
  | 'prepared'
  | 'legacySpliced'
  | 'cableLabelInstalled'
  | 'cableLength'
  | 'mikrorohrverband'
  | 'bd'
  | 'technicalNotes'
>;
