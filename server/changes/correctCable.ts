/*
 * Corrects an existing cable in three parts: its fibre structure, the KVz where it ends, and its
 * descriptive fields. Structure and KVz go through their own refusals, but only if the input
 * differs from the record, so a cable in use can still get a new designation. A changed structure
 * is handed to constructCable, which rebuilds the tubes, and a changed KVz to moveToKvz.
 */
import type { CableCorrectionInput } from '../../src/core/contracts/cables.ts';
import type { Change } from '../Change.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import { hasCompletedSplice, plansWithCable } from '../records/findPlan.ts';
import { findStaged } from '../records/findStaged.ts';
import type { CableRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkDuctReaches } from './checkDuct.ts';
import { constructCable } from './createCable.ts';
import { writeFields } from './writeFields.ts';

/** Construction and KVz can't change once a plan uses the cable, nor can the KVz once work is recorded there. */
export function correctCable(
  project: ProjectRecord,
  cable: CableRecord,
  change: Change,
  { version, rezizCount, fibersPerTube, kvzId, cableDesignation, ...fields }: CableCorrectionInput,
): void {
  // Kept aside until both guarded parts have passed, so a refusal there leaves the cable's version
  // number as it was.
  const next = nextVersion(cable.version, version);
  if (rezizCount !== cable.rezizCount || fibersPerTube !== cable.fibersPerTube) {
    // Null is accepted only where it changes nothing: a cable of which just the line is known has
    // null for both counts and skips this block. A known count can't be cleared, nor can one count
    // be given without the other.
    if (rezizCount === null || fibersPerTube === null) throw new Refusal(400, 'VALIDATION_ERROR');
    if (hasCompletedSplice(project, cable)) throw new Refusal(409, 'COMPLETED_CABLE_STRUCTURE');
    if (isPlanned(project, cable)) throw new Refusal(409, 'CABLE_STRUCTURE_IN_USE');
    // Going from 96 fibres at 12 per tube to 48 leaves 4 tubes of 8: the first four keep their
    // ids, the last four are deleted from the project. That is why no plan may refer to the tubes.
    constructCable(project, change, cable, { rezizCount, fibersPerTube });
  }
  const end = cable.ends.find(({ point }) => point.kind === 'Kvz');
  // A cable without a KVz end counts as null here, so sending null for it is no change.
  if (kvzId !== (end?.point.id ?? null)) moveToKvz(project, cable, change, kvzId);
  cable.version = next;
  writeFields(cable, change, { ...fields, cableDesignation: cableDesignation || null });
}

/**
 * Points the existing KVz end at another KVz. It can neither add such an end nor remove it.
 * Directions need no update, since addDirection creates them only at a Muffe.
 */
function moveToKvz(project: ProjectRecord, cable: CableRecord, change: Change, kvzId: string | null): void {
  const end = cable.ends.find(({ point }) => point.kind === 'Kvz');
  if (end === undefined || kvzId === null) throw new Refusal(400, 'VALIDATION_ERROR');
  found(project.kvz.get(kvzId));
  if (findStaged(project, cable.id) !== undefined) throw new Refusal(409, 'TECHNICAL_CHANGE_EXISTS');
  // A marker, a marker issue or an installed label was recorded for the end at its present KVz,
  // and would be wrong at another one.
  const hasWork = end.marker !== null || end.markerIssue !== null || end.physicalLabelInstalled;
  if (hasWork || isPlanned(project, cable)) throw new Refusal(409, 'ENDPOINT_CORRECTION_UNSAFE');
  checkDuctReaches(project, end.microductId, kvzId);
  // The caller comes here only if the KVz differs from the present one, so a match means that
  // another end of the cable is already there.
  if (cable.ends.some(({ point }) => point.id === kvzId)) throw new Refusal(409, 'SELF_CONNECTION');
  end.version += 1;
  writeFields(end, change, { point: { kind: 'Kvz', id: kvzId } });
}

/** Whether a splice plan of any state uses the cable, or somebody has chosen which tubes its KVz uses. */
function isPlanned(project: ProjectRecord, cable: CableRecord): boolean {
  return cable.kvzPlan !== null || plansWithCable(project, cable.id).length > 0;
}
