/*
 * Combines a cable's own record with what its two ends, their ducts and its drum add, into one
 * object that satisfies several contracts at once. That is why some facts appear twice, such as
 * the end points, which are given singly and as a list. Each end is described by the point it lies
 * at, and the length is derived from the markers of both ends. Nothing is stored: each call
 * computes the view anew from the records.
 */
import type { CableConnectionWithDrum, CableEnd } from '../../src/core/contracts/cables.ts';
import type { PlanningCable } from '../../src/core/contracts/networkPlanning.ts';
import type { PackageCable, PackageCableEnd } from '../../src/core/contracts/offlinePackage.ts';
import { markerDifference } from '../../src/core/display/decimals.ts';
import { findDirectionOfEnd } from '../records/findDirectionOfEnd.ts';
import { hasCompletedWork } from '../records/hasCompletedWork.ts';
import { nameCable } from '../records/nameCable.ts';
import type { CableEndRecord, CableRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reachedPoints } from '../records/reachedPoints.ts';
import type { Store } from '../Store.ts';
import { describePoint } from './describePoint.ts';
import { ductView } from './ductView.ts';

type Endpoint = { readonly id: string; readonly label: string; readonly address: string };

/** A cable in the shape that all screens and the offline package share. */
export type CableView = CableConnectionWithDrum &
  PackageCable &
  PlanningCable & {
    readonly ends: (CableEnd & PackageCableEnd)[];
    readonly endA: Endpoint;
    readonly endB: Endpoint;
    readonly updatedAt: string;
  };

/**
 * `tubeCount` is null while the fibre count is unknown, even if tubes exist. The tubes are
 * numbered by their place in the cable's list, so three ids give 1, 2 and 3, and reordering the
 * list would renumber them.
 */
export function cableView(store: Store, project: ProjectRecord, cable: CableRecord): CableView {
  const [endA, endB] = cable.ends;
  // Filters by kind and keeps the order of the ends, so `muffeA` is the first end at a Muffe, not
  // necessarily end A. A cable from a Pop at A to a Muffe at B has that Muffe as `muffeAId` and
  // null as `muffeBId`. Without a Pop, `popSide` falls back to B.
  const pointsOfKind = (kind: string) => cable.ends.filter((end) => end.point.kind === kind);
  const [muffeA, muffeB] = pointsOfKind('Muffe');
  const [pop] = pointsOfKind('Pop');
  // Computed once, since the same two objects serve both `endA` and `endB` and the list
  // `endpoints`.
  const endpoints = { A: endpointView(project, endA), B: endpointView(project, endB) };
  return {
    id: cable.id,
    projectId: project.id,
    version: cable.version,
    updatedAt: cable.updatedAt,
    label: nameCable(cable),
    lineIdentifier: cable.lineIdentifier,
    legacyLabel: cable.legacyLabel,
    rezizCount: cable.rezizCount,
    fibersPerTube: cable.fibersPerTube,
    tubeCount: cable.rezizCount === null ? null : cable.tubeIds.length,
    tubes: cable.tubeIds.map((_, index) => ({ number: index + 1 })),
    origin: cable.origin,
    cableColor: cable.cableColor,
    cableDesignation: cable.cableDesignation,
    cableNote: cable.cableNote,
    calculatedLength: measureCable(cable),
    hasCompletedWork: hasCompletedWork(project, cable),
    ends: cable.ends.map((end) => endView(project, cable, end)),
    endA: endpoints.A,
    endB: endpoints.B,
    endpoints: [endpoints.A, endpoints.B],
    ...reachedPoints(cable),
    muffeAId: muffeA?.point.id ?? null,
    muffeBId: muffeB?.point.id ?? null,
    popSide: pop?.side ?? 'B',
    kvzPlanConfigured: cable.kvzPlan !== null,
    kvzActiveGroups: cable.kvzPlan?.activeGroups ?? [],
    ...(cable.kvzPlan && { kvzPlanVersion: cable.kvzPlan.version }),
    ...drumOf(store, project, cable),
  };
}

/** Length between both markers. Null if a marker is missing or reported as wrong. */
export function measureCable({ ends: [a, b] }: CableRecord): number | null {
  const length = markerDifference(a.marker, b.marker);
  // One reported marker is enough to withhold the length, even though a difference could be
  // calculated from the two values.
  const hasIssue = a.markerIssue !== null || b.markerIssue !== null;
  return length === null || hasIssue ? null : Number(length);
}

function endView(
  project: ProjectRecord,
  cable: CableRecord,
  end: CableEndRecord,
): CableEnd & PackageCableEnd {
  // Not every end has a direction. Where there is one, its version goes along with its id;
  // otherwise `affectedWork` is null.
  const direction = findDirectionOfEnd(project, cable, end);
  const duct = ductView(project, end.microductId);
  return {
    id: end.id,
    connectionId: cable.id,
    side: end.side,
    version: end.version,
    marker: end.marker,
    markerIssue: end.markerIssue,
    physicalLabelInstalled: end.physicalLabelInstalled,
    microductId: end.microductId,
    microduct: duct?.microduct ?? null,
    bundle: duct?.bundle ?? null,
    endpoint: { ...endpointView(project, end), type: describePoint(project, end.point).type },
    affectedWork: direction ? { id: direction.id, version: direction.version } : null,
  };
}

/**
 * Leaves out the coordinates and the type of the point. `endView` adds the type again for its own
 * endpoint.
 */
function endpointView(project: ProjectRecord, end: CableEndRecord): Endpoint {
  const { id, label, address } = describePoint(project, end.point);
  return { id, label, address };
}

/**
 * Drums belong to the project's company, not to the project. If the company or the drum isn't
 * found, the id is null as well, so the answer never holds an id without its drum.
 */
function drumOf(store: Store, project: ProjectRecord, { cableDrumId }: CableRecord) {
  const drum = store.records.companies.get(project.companyId)?.drums.get(cableDrumId ?? '');
  if (drum === undefined) return { cableDrumId: null, cableDrum: null };
  const { id, drumNumber, rezizCount } = drum;
  return { cableDrumId: id, cableDrum: { id, drumNumber, rezizCount } };
}
