/*
 * Gives the objects of a project readable names, one lister per searchable kind. listObjects picks
 * the lister from a table, and the listers build their labels from shared helpers for points,
 * cables, tubes and splices. Labels nest: a splice is named by its tubes, a tube by its cable, and
 * an unnamed cable by the points at its ends. Nothing is cached, so each call walks the records of
 * that kind again.
 */
import type { SearchedKind } from '../../src/core/contracts/objectSearch.ts';
import { cleanLabel } from '../../src/core/display/cleanLabel.ts';
import { nameTube } from '../../src/core/display/nameTube.ts';
import german from '../../src/translations/de.json' with { type: 'json' };
import { found } from '../Refusal.ts';
import { findCable } from '../records/findCable.ts';
import { nameCable } from '../records/nameCable.ts';
import type { CableRecord, TubeRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reachedPoints } from '../records/reachedPoints.ts';
import { describePoint } from './describePoint.ts';
import { describeRun } from './describeRun.ts';
import { stableId } from './stableId.ts';

/**
 * The id and parentId refer to records of the project, except for a continuity, whose id is
 * derived.
 */
export interface ListedObject {
  readonly id: string;
  /** The name that people use. Only an unnamed cable begins with the identifier of its line. */
  readonly label: string;
  /** The object that contains this one, e.g. the manhole of a closure or the cable of a tube. */
  readonly parentId?: string;
}

/** Lists all objects of a kind with their names. */
export function listObjects(project: ProjectRecord, kind: SearchedKind): ListedObject[] {
  return listers[kind](project);
}

/**
 * The Record type requires an entry for each SearchedKind, so a new kind doesn't compile until it
 * has a lister here.
 */
const listers: Readonly<Record<SearchedKind, (project: ProjectRecord) => ListedObject[]>> = {
  Schacht: ({ schachts }) =>
    [...schachts.values()].map(({ id, number, address }) => ({ id, label: join(number, address) })),
  Project: ({ id, name }) => [{ id, label: name }],
  Kvz: (project) => [...project.kvz.keys()].map((id) => listPoint(project, 'Kvz', id)),
  Muffe: (project) =>
    [...project.muffen.values()].map(({ id, schachtId }) => ({
      ...listPoint(project, 'Muffe', id),
      parentId: schachtId,
    })),
  Pop: (project) => [...project.pops.keys()].map((id) => listPoint(project, 'Pop', id)),
  // Only cables that are still in the network are listed. Those in cablesOutside are left out,
  // although other labels can still name them through nameCableWithRun.
  CableConnection: (project) =>
    [...project.cables.values()].map((cable) => ({ id: cable.id, label: nameCableWithRun(project, cable) })),
  // The label holds the cable, the side and the point where this end lies, so the two ends of a
  // cable can be told apart.
  CableEnd: (project) =>
    [...project.cables.values()].flatMap((cable) =>
      cable.ends.map(({ id, side, point }) => ({
        id,
        label: [nameCable(cable), join(side, describePoint(project, point).label)].join(' · '),
        parentId: cable.id,
      })),
    ),
  // A continuity is identified by its pair of cables, so its id is derived from both cable ids,
  // with the source first.
  CableContinuity: (project) =>
    project.continuities.map(({ sourceCableId, targetCableId }) => ({
      id: stableId(sourceCableId, targetCableId),
      label: [sourceCableId, targetCableId].map((id) => nameCable(found(findCable(project, id)))).join(' → '),
    })),
  MicroductBundle: ({ bundles }) =>
    [...bundles.values()].map(({ id, designation }) => ({ id, label: designation })),
  // The recorded color takes precedence over the planned one, as in microductView. Color names
  // come from the German translations, so these labels are German.
  Microduct: ({ bundles }) =>
    [...bundles.values()].flatMap((bundle) =>
      bundle.ducts.map(({ id, number, color, recordedColor, identifier }) => ({
        id,
        label: join(bundle.designation, `${number}`, german.reziz.colors[recordedColor ?? color], identifier),
        parentId: bundle.id,
      })),
    ),
  CableTube: (project) =>
    [...project.tubes.values()].map((tube) => ({
      id: tube.id,
      label: nameTubeWithCable(project, tube),
      parentId: tube.cableId,
    })),
  // All plans are listed, whatever their status. The revision in the label tells apart several
  // plans of the same owner.
  SplicePlan: (project) =>
    [...project.plans.values()].map((plan) => ({ id: plan.id, label: namePlan(project, plan) })),
  SpliceAssignment: (project) =>
    [...project.plans.values()].flatMap((plan) =>
      plan.assignments.map(({ id, sourceTubeId, targetTubeId }) => ({
        id,
        label: nameSplice(project, sourceTubeId, targetTubeId),
        parentId: plan.id,
      })),
    ),
  // A reserve has a single tube, so its label has no arrow.
  SpliceReserve: (project) =>
    [...project.plans.values()].flatMap((plan) =>
      plan.reserves.map(({ id, tubeId }) => ({
        id,
        label: nameSplice(project, tubeId),
        parentId: plan.id,
      })),
    ),
  // Only a PAIR has a target tube. For other kinds null is passed, and nameSplice names the source
  // tube alone.
  SpliceProposal: (project) =>
    [...project.proposals.values()].map((proposal) => ({
      id: proposal.id,
      label: nameSplice(
        project,
        proposal.sourceTubeId,
        proposal.kind === 'PAIR' ? proposal.targetTubeId : null,
      ),
      parentId: proposal.planId,
    })),
  // If the POP isn't found, the label is just the EVS number, because join leaves out the missing
  // part.
  Evs: (project) =>
    [...project.evs.values()].map(({ id, number, popId }) => ({
      id,
      label: join(`EVS ${number}`, project.pops.get(popId)?.designation),
      parentId: popId,
    })),
  EvsCassette: ({ evs }) =>
    [...evs.values()].flatMap((unit) =>
      unit.cassettes.map(({ id, number }) => ({ id, label: `${number}`, parentId: unit.id })),
    ),
  // The parent is the cassette and not the EVS, so getting from a position to its EVS takes two
  // steps.
  EvsPosition: ({ evs }) =>
    [...evs.values()].flatMap((unit) =>
      unit.cassettes.flatMap((cassette) =>
        cassette.positions.map(({ id, code }) => ({ id, label: code, parentId: cassette.id })),
      ),
    ),
};

/**
 * Takes the cable as a record and doesn't look it up, so it also works for cables that have left
 * the network.
 */
export function nameCableWithRun(project: ProjectRecord, cable: CableRecord): string {
  const points = cable.ends.map(({ point }) => point);
  return [nameCable(cable), describeRun(project, points)].join(' · ');
}

/**
 * The run is added only if nothing is left of the cable's name after cleaning. A named cable gives
 * "cable · tube", an unnamed one "cable · start → end · tube".
 */
export function nameTubeWithCable(project: ProjectRecord, { cableId, number }: TubeRecord): string {
  const cable = found(findCable(project, cableId));
  const isNamed = cleanLabel(nameCable(cable), '') !== '';
  return [
    isNamed ? nameCable(cable) : nameCableWithRun(project, cable),
    nameTube(number, reachedPoints(cable)),
  ].join(' · ');
}

/**
 * A plan has no name of its own, so it is named by its owner and revision, e.g. "M1 · 2" for
 * revision 2 of an owner labelled M1.
 */
function namePlan(project: ProjectRecord, { ownerKind, ownerId, revision }: PlanRecord): string {
  return join(describePoint(project, { kind: ownerKind, id: ownerId }).label, `${revision}`);
}

/** Names the tube of a splice and, if given, the tube that it continues into. */
function nameSplice(project: ProjectRecord, ...tubeIds: readonly (string | null)[]): string {
  // Null ids are skipped, but an id that is given must belong to a tube of the project.
  const tubes = tubeIds.flatMap((id) => (id === null ? [] : [found(project.tubes.get(id))]));
  return tubes.map((tube) => nameTubeWithCable(project, tube)).join(' → ');
}

/**
 * Adds the address to the label of a point, which keeps points with similar designations
 * distinguishable in a search.
 */
function listPoint(project: ProjectRecord, kind: 'Kvz' | 'Muffe' | 'Pop', id: string): ListedObject {
  const { label, address } = describePoint(project, { kind, id });
  return { id, label: join(label, address) };
}

/**
 * Empty parts are removed before joining, so no separator is left dangling: a number "7" without
 * an address gives "7" and not "7 · ".
 */
function join(...parts: readonly (string | null | undefined)[]): string {
  return parts
    .map((part) => cleanLabel(part, ''))
    .filter(Boolean)
    .join(' · ');
}
