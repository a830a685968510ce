import type { Change } from '../Change.ts';
import { foreseePlaces, keepKvzPlan } from '../plans/networkFor.ts';
import { found } from '../Refusal.ts';
import type { TechnicalChangeRecord } from '../records/corrections.ts';
import { findDirectionOfEnd } from '../records/findDirectionOfEnd.ts';
import type { CableEndRecord, CableRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { addDirection, connectCable } from './createCable.ts';
import { removeDirection } from './removeCable.ts';
import { isTurned } from './stageTopology.ts';
import { writeFields } from './writeFields.ts';

/**
 * Moves the ends of a cable, or replaces the cable, as a technical change specifies. Returns the cable in use
 * afterwards.
 */
export function rerouteCable(
  project: ProjectRecord,
  change: Change,
  staged: TechnicalChangeRecord,
): CableRecord {
  const { cableId, replacementId, input } = staged;
  const cable = found(project.cables.get(cableId));
  const kvzPlan = keepKvzPlan(cable, input);
  const laid = replacementId === null ? cable : found(project.cablesOutside.get(replacementId));
  if (laid === cable) moveEnds(project, change, cable, staged);
  else replaceCable(project, change, cable, laid);
  laid.kvzPlan = kvzPlan;
  return laid;
}

function moveEnds(
  project: ProjectRecord,
  change: Change,
  cable: CableRecord,
  staged: TechnicalChangeRecord,
): void {
  const [a, b] = cable.ends;
  const former = [a.point, b.point];
  const [placeOfA, placeOfB] = foreseePlaces(cable, staged);
  const next = [placeOfA.point, placeOfB.point];
  for (const point of former) {
    if (!next.some(({ id }) => id === point.id)) removeDirection(project, change, cable, point);
  }
  // Markers and labels belong to the place where they were recorded, so they change ends if the cable is turned.
  const [marksOfA, marksOfB] = isTurned(cable, staged.input)
    ? [marksOf(b), marksOf(a)]
    : [marksOf(a), marksOf(b)];
  moveEnd(project, change, cable, a, { ...marksOfA, ...placeOfA });
  moveEnd(project, change, cable, b, { ...marksOfB, ...placeOfB });
  for (const point of next) {
    if (!former.some(({ id }) => id === point.id)) addDirection(project, change, cable, point);
  }
  cable.version += 1;
  cable.updatedAt = change.at;
}

function marksOf({ marker, markerIssue, physicalLabelInstalled }: CableEndRecord) {
  return { marker, markerIssue, physicalLabelInstalled };
}

/** An unchanged end keeps its version, so that operations queued for it stay valid. */
function moveEnd(
  project: ProjectRecord,
  change: Change,
  cable: CableRecord,
  end: CableEndRecord,
  values: ReturnType<typeof marksOf> & ReturnType<typeof foreseePlaces>[0],
): void {
  if (end.point.id === values.point.id && end.microductId === values.microductId) return;
  writeFields(end, change, values);
  end.version += 1;
  const direction = findDirectionOfEnd(project, cable, end);
  if (direction !== undefined) direction.version += 1;
}

/** Takes the old cable out of the network. Its record is kept, since earlier plans refer to it. */
function replaceCable(project: ProjectRecord, change: Change, old: CableRecord, laid: CableRecord): void {
  for (const { point } of old.ends) removeDirection(project, change, old, point);
  project.cables.delete(old.id);
  project.cablesOutside.set(old.id, old);
  project.cablesOutside.delete(laid.id);
  laid.lineIdentifier = old.lineIdentifier;
  laid.updatedAt = change.at;
  connectCable(project, change, laid);
}
