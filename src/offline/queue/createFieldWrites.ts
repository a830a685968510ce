import { OperationPlan, parseOperationWire } from '../../core/contracts/operations.ts';
import { offlineError } from '../offlineError.ts';
import type {
  FieldOperationRequest,
  OfflineClock,
  QueuedOperation,
  QueueOperations,
  RecordValues,
  StoredPackage,
} from '../offlineTypes.ts';
import { findStoredValues, hasOwnVersion, listPlacesOf, statedValues } from '../packages/findStoredValues.ts';
import { snapshotIssuedAt } from '../packages/snapshotIssuedAt.ts';
import type { RecordShelf } from '../vault/createRecordShelf.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { mayArriveThoughDiscarded } from './classifyOperation.ts';
import type { QueueEntry } from './createQueueEntry.ts';
import type { QueueIndex } from './createQueueIndex.ts';
import { lastSequenceOf } from './lastSequenceOf.ts';
import { listChanged } from './listChanged.ts';
import { operationResourceKey } from './operationResourceKey.ts';
import { isVersionUncertain, planFieldOperation, selectCandidates } from './planFieldOperation.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly entry: QueueEntry;
  readonly packages: RecordShelf<StoredPackage>;
  readonly clock: OfflineClock;
}

export type FieldWrites = Pick<QueueOperations, 'queueFieldOperation' | 'enqueueWithLease'>;

/** Turns what the crew enters into queued operations that build on each other. */
export function createFieldWrites({ access, entry, packages, clock }: Surroundings): FieldWrites {
  async function queueFieldOperation(asked: FieldOperationRequest): Promise<QueuedOperation | undefined> {
    const session = access.requireVault();
    const operationId = crypto.randomUUID();
    const { replaced } = asked;
    const createdAt = replaced?.operation.wire.createdAt ?? new Date(clock.now()).toISOString();
    const stored = (await packages.read(session, asked.projectId))?.value;

    return await entry.enqueueBuilt(session, (view) => {
      // Its user may have said something else since.
      if (replaced && lastSequenceOf(view.list()) > replaced.decidedAt) return undefined;
      const known = stored && !stored.deleted && !stored.revoked ? stored : undefined;
      const request = known ? tellMarker(asked, known, view) : asked;
      const seen = known && findSeen(request, known, view);
      if (seen && listChanged({ wire: request, seen }).length === 0) return undefined;
      const before = seen ?? replaced?.seen;

      const resource = operationResourceKey(request);
      const candidates = selectCandidates(
        { projectId: request.projectId, shownAt: request.snapshotAt },
        view.touching(resource),
        view.get,
      );
      const isComment = request.operationType === 'COMMENT';
      const plan = isComment
        ? { dependsOn: [], baseVersion: 0 }
        : planFieldOperation({ resource, shownVersion: request.baseVersion }, candidates);
      const isUncertain =
        isVersionUncertain(resource, candidates) || view.touching(resource).some(mayArriveThoughDiscarded);
      return {
        wire: parseOperationWire({
          schemaVersion: 1,
          operationId,
          userId: session.userId,
          projectId: request.projectId,
          objectId: request.objectId,
          objectType: request.objectType,
          operationType: request.operationType,
          payload: request.payload,
          createdAt,
          ...plan,
          dependsOn: [...new Set([...plan.dependsOn, ...(known ? listElsewhere(request, known, view) : [])])],
          ...(request.plan && { plan: OperationPlan.strip().parse(request.plan) }),
        }),
        effects: request.effects ?? [],
        ...(before && { seen: before }),
        ...(replaced && { replaced, splice: replaced.operation.splice, cable: replaced.operation.cable }),
        ...(!isComment &&
          isUncertain && { shown: { version: request.baseVersion, at: request.snapshotAt ?? createdAt } }),
      };
    });
  }

  return {
    queueFieldOperation,
    enqueueWithLease: async ({ wire, attachment }) => {
      const identity = access.getVaultIdentity();
      if (identity?.id !== wire.userId || clock.now() > identity.expiresAt) {
        throw offlineError('OFFLINE_LEASE_EXPIRED');
      }
      return await entry.enqueueOperation(wire, [], attachment);
    },
  };
}

/** Only a drum can be set without telling the marker, too. */
function tellMarker(
  request: FieldOperationRequest,
  stored: StoredPackage,
  view: QueueIndex,
): FieldOperationRequest {
  const { operationType, payload } = request;
  if (operationType !== 'CABLE_MARKER' || 'marker' in payload || 'cableDrumId' in payload) return request;
  const { marker = null } = findSeen({ ...request, payload: { marker: null } }, stored, view) ?? {};
  return { ...request, payload: { marker, ...payload } };
}

/**
 * What data and queue say of the same already. Where that is all, nothing is queued: the server would keep its version then,
 * and later writes miscount it.
 */
function findSeen(
  request: Omit<FieldOperationRequest, 'baseVersion'>,
  stored: StoredPackage,
  view: QueueIndex,
): RecordValues | undefined {
  const storedValues = findStoredValues(stored, request);
  if (!storedValues) return undefined;
  const findValue = (name: string) => {
    const queued = findQueued(request, stored, view, name);
    return (queued ? statedValues(queued.wire) : storedValues)[name] ?? null;
  };
  return Object.fromEntries(Object.keys(statedValues(request)).map((name) => [name, findValue(name)]));
}

/** What the user has said of it last, as long as the data doesn't hold it. */
function findQueued(
  request: Omit<FieldOperationRequest, 'baseVersion'>,
  stored: StoredPackage,
  view: QueueIndex,
  name: string,
): QueuedOperation | undefined {
  const scope = { projectId: request.projectId, shownAt: snapshotIssuedAt(stored, request) };
  const resources = listPlacesOf(stored, request.objectId, name).map((objectId) =>
    operationResourceKey({ ...request, objectId }),
  );
  return resources
    .flatMap((resource) => selectCandidates(scope, view.touching(resource), view.get))
    .filter(({ wire }) => resources.includes(operationResourceKey(wire)) && name in statedValues(wire))
    .sort((a, b) => a.localSequence - b.localSequence)
    .at(-1);
}

/** What can be entered in two places mustn't overtake what its user has said in the other one before. */
function listElsewhere(request: FieldOperationRequest, stored: StoredPackage, view: QueueIndex): string[] {
  const names = Object.keys(statedValues(request)).filter((name) => !hasOwnVersion(name));
  return names.flatMap((name) => findQueued(request, stored, view, name)?.wire.operationId ?? []);
}
