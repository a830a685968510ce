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
import { findCableOfEnd, findStoredValues, statedValues } from '../packages/findStoredValues.ts';
import { snapshotIssuedAt } from '../packages/snapshotIssuedAt.ts';
import type { RecordShelf } from '../vault/createRecordShelf.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { mayArriveThoughDiscarded } from './classifyOperation.ts';
import type { QueueEntry } from './createQueueEntry.ts';
import type { QueueIndex } from './createQueueIndex.ts';
import { listChanged } from './listChanged.ts';
import { operationResourceKey } from './operationResourceKey.ts';
import { isVersionOpen, planFieldOperation, selectCandidates } from './planFieldOperation.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly entry: QueueEntry;
  readonly packages: RecordShelf<StoredPackage>;
  readonly clock: OfflineClock;
}

export type FieldWrites = Pick<QueueOperations, 'queueFieldOperation' | 'enqueueWithLease'>;

/** Turns what the crew enters into queued operations that build on each other. */
export function createFieldWrites({ access, entry, packages, clock }: Surroundings): FieldWrites {
  async function queueFieldOperation(request: FieldOperationRequest): Promise<QueuedOperation | undefined> {
    const session = access.requireVault();
    const operationId = crypto.randomUUID();
    const createdAt = new Date(clock.now()).toISOString();
    const stored = (await packages.read(session, request.projectId))?.value;

    return await entry.enqueueBuilt(session, (view) => {
      const isInReach = stored && !stored.deleted && !stored.revoked;
      const seen = isInReach ? findSeen(request, stored, view) : undefined;
      if (seen && listChanged({ wire: request, seen }).length === 0) return undefined;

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
      const isOpen =
        isVersionOpen(resource, candidates) || view.touching(resource).some(mayArriveThoughDiscarded);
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
          ...(request.plan && { plan: OperationPlan.strip().parse(request.plan) }),
        }),
        effects: request.effects ?? [],
        ...(seen && { seen }),
        ...(request.partOf && { partOf: request.partOf }),
        ...(!isComment &&
          isOpen && { shown: { version: request.baseVersion, at: request.snapshotAt ?? createdAt } }),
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

/**
 * What data and queue say of the same already. Where that is all, nothing is queued: the server would keep its version then,
 * and later writes miscount it.
 */
function findSeen(
  request: FieldOperationRequest,
  stored: StoredPackage,
  view: QueueIndex,
): RecordValues | undefined {
  const storedValues = findStoredValues(stored, request);
  if (!storedValues) return undefined;
  const scope = { projectId: request.projectId, shownAt: snapshotIssuedAt(stored, request) };
  const queuedFor = (resource: string) =>
    selectCandidates(scope, view.touching(resource), view.get)
      .filter(({ wire }) => operationResourceKey(wire) === resource)
      .map(({ wire, localSequence }) => ({ values: statedValues(wire), localSequence }));

  const queuedValues = queuedFor(operationResourceKey(request)).map(({ values }) => values);
  const current: Record<string, unknown> = Object.assign({}, storedValues, ...queuedValues);
  // A cable's drum can be set with a marker of either end.
  const [lastDrum] = (findCableOfEnd(stored, request.objectId)?.ends ?? [])
    .flatMap(({ id }) => queuedFor(operationResourceKey({ ...request, objectId: id })))
    .filter(({ values }) => 'cableDrumId' in values)
    .sort((a, b) => b.localSequence - a.localSequence);
  if (lastDrum) current.cableDrumId = lastDrum.values.cableDrumId;
  return Object.fromEntries(Object.keys(statedValues(request)).map((name) => [name, current[name] ?? null]));
}
