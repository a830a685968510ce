import type {
  FieldPlan,
  ObjectSnapshot,
  OfflinePackage,
  SnapshotData,
  WorkPackage,
} from '../../src/core/contracts/offlinePackage.ts';
import { DEFAULT_PHOTO_POLICY } from '../../src/core/contracts/photos.ts';
import type { WorkObject } from '../../src/core/contracts/work.ts';
import { found } from '../Refusal.ts';
import { findActivePlan } from '../records/findPlan.ts';
import type { PopRecord } from '../records/network.ts';
import type { UserRecord } from '../records/people.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { cableView } from './cableView.ts';
import { drumViews } from './drumViews.ts';
import { kvzView } from './kvzView.ts';
import { muffeView } from './muffeView.ts';
import { userRef } from './people.ts';
import { projectView } from './projectView.ts';
import { activityView, commentViews, listWork, overallProgress } from './workView.ts';

const packageLifetime = 5 * 24 * 60 * 60_000;

/**
 * The data of a project for field work without a network: of all objects, or only those in `objectIds`. Time and
 * content are taken together, so the package contains exactly the changes with an earlier time.
 */
export function packageView(
  store: Store,
  project: ProjectRecord,
  user: UserRecord,
  objectIds: ReadonlySet<string> | undefined,
  lifetime = packageLifetime,
): OfflinePackage {
  const issuedAt = store.tick();
  const company = found(store.records.companies.get(project.companyId));
  const work = listWork(store, project);
  const objects = work.map(({ object }) => object).filter(({ id }) => objectIds?.has(id) ?? true);
  const includedIds = new Set(objects.map(({ id }) => id));
  const assignmentIds = objects.flatMap(({ assignments }) => assignments?.map(({ id }) => id) ?? []);
  const offlinePackage: OfflinePackage = {
    ...workPackage(store, project, user, objects),
    schemaVersion: 1,
    comments: commentViews(store, project).filter(({ objectId }) => includedIds.has(objectId)),
    activity: activityView(store, project),
    progress: overallProgress(work),
    cableDrums: drumViews(store, company),
    photoPolicy: { ...DEFAULT_PHOTO_POLICY, caption: company.photoCaption },
    issuedAt: new Date(issuedAt).toISOString(),
    expiresAt: new Date(issuedAt + lifetime).toISOString(),
    objectCount: objects.length,
    assignmentCount: new Set(assignmentIds).size,
    bytes: 0,
  };
  return { ...offlinePackage, bytes: Buffer.byteLength(JSON.stringify(offlinePackage)) };
}

/** Objects with their details and cables. Also used for the work list that clients read online. */
export function workPackage(
  store: Store,
  project: ProjectRecord,
  user: UserRecord,
  objects: readonly WorkObject[],
): WorkPackage {
  const ids = new Set(objects.map(({ id }) => id));
  const cables = [...project.cables.values()].filter((cable) =>
    cable.ends.some((end) => ids.has(end.point.id)),
  );
  return {
    user: userRef(store, user.id),
    project: projectView(project),
    objects: [...objects],
    snapshots: objects.map((object) => snapshot(store, project, object)),
    cables: cables.map((cable) => cableView(store, project, cable)),
  };
}

function snapshot(store: Store, project: ProjectRecord, { id, kind }: WorkObject): ObjectSnapshot {
  return { id, kind, data: snapshotData(store, project, id) };
}

function snapshotData(store: Store, project: ProjectRecord, id: string): SnapshotData {
  const kvz = project.kvz.get(id);
  const muffe = project.muffen.get(id);
  if (kvz !== undefined) return kvzView(store, project, kvz);
  const fieldPlan = fieldPlanView(project, findActivePlan(project, id));
  if (muffe === undefined) return { ...popData(found(project.pops.get(id))), fieldPlan };
  const works = muffe.works.map(({ id, cableId, prepared, version }) => {
    const { cableDesignation, lineIdentifier } = found(project.cables.get(cableId));
    const connection = { cableDesignation, lineIdentifier };
    return { id, connectionId: cableId, prepared, version, connection };
  });
  return { ...muffeView(store, project, muffe), works, fieldPlan };
}

function popData(pop: PopRecord): SnapshotData {
  const { designation, physicalType, address, latitude, longitude, version } = pop;
  const { installationCompleted, installationVersion } = pop;
  return {
    designation,
    physicalType,
    address,
    latitude,
    longitude,
    version,
    installationCompleted,
    installationVersion,
    spliceReady: installationCompleted,
  };
}

/** The reserves and free positions of the approved plan. Null without an approved plan. */
function fieldPlanView(project: ProjectRecord, plan: PlanRecord | undefined): FieldPlan | null {
  if (plan === undefined) return null;
  const reserves = plan.reserves.map(({ tubeId, note, evsNumber }) => {
    const tube = project.tubes.get(tubeId);
    return {
      connectionId: tube?.cableId ?? null,
      number: tube?.number ?? null,
      reserveStatus: 'RESERVE',
      referenceEvsNumber: evsNumber,
      note,
    };
  });
  if (plan.ownerKind === 'Muffe') return { reserves };
  return { reserves, freePositions: freePositions(project, plan) };
}

/** Positions of a POP without a splice. Only of EVS whose occupancy has been checked on site. */
function freePositions(project: ProjectRecord, plan: PlanRecord) {
  const taken = new Set(plan.assignments.map((assignment) => assignment.positionId));
  return [...project.evs.values()]
    .filter((evs) => evs.popId === plan.ownerId && evs.occupancyConfirmedAt !== null)
    .flatMap((evs) =>
      evs.cassettes.flatMap((cassette) =>
        cassette.positions
          .filter((position) => !taken.has(position.id))
          .map((position) => ({ evs: evs.number, cassette: cassette.number, side: position.code })),
      ),
    );
}
