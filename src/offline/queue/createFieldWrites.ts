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
import { applyPendingOperations } from '../packages/applyPendingOperations.ts';
import {
  findCableOfEnd,
  findStoredValues,
  type OperationContent,
  statedValues,
} from '../packages/findStoredValues.ts';
import { selectPackageOperations } from '../packages/selectPackageOperations.ts';
import type { RecordCache } from '../vault/createRecordCache.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { Enqueuing } from './createEnqueuing.ts';
import type { QueueIndex } from './createQueueIndex.ts';
import { listChanged } from './listChanged.ts';
import { listSuperseded } from './listSuperseded.ts';
import { operationResourceKey } from './operationResourceKey.ts';
import { type FieldOperationPlan, planFieldOperation, selectCandidates } from './planFieldOperation.ts';

interface Dependencies {
  readonly access: VaultAccess;
  readonly enqueuing: Enqueuing;
  readonly packages: RecordCache<StoredPackage>;
  readonly clock: OfflineClock;
}

export type FieldWrites = Pick<QueueOperations, 'queueFieldOperation' | 'enqueueWithLease'>;

/** Turns the crew's input into queued operations that build on each other. */
export function createFieldWrites({ access, enqueuing, packages, clock }: Dependencies): FieldWrites {
  async function queueFieldOperation(request: FieldOperationRequest): Promise<QueuedOperation | undefined> {
    const session = access.requireVault();
    const operationId = crypto.randomUUID();
    const createdAt = new Date(clock.now()).toISOString();
    const stored = (await packages.read(session, request.projectId))?.value;

    return await enqueuing.enqueueBuilt(session, (view) => {
      const known = stored && !stored.deleted && !stored.revoked ? stored : undefined;
      const readShown = (wire: OperationContent) =>
        known && findStoredValues(applyPendingOperations(known, view.list()), wire);
      const seen = chooseStated(request, readShown(request));
      // Skip a write without changes: later writes would expect a new version, but the server keeps the old one.
      if (seen && listChanged({ wire: request, seen }).length === 0) return undefined;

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
          ...planWrite(request, view, known),
          ...(request.plan && { plan: OperationPlan.strip().parse(request.plan) }),
        }),
        effects: request.effects ?? [],
        shownVersion: request.baseVersion,
        begunWith: request.begunWith,
        ...(seen && { seen, replaced: listSuperseded(view.list(), { wire: request, seen }, readShown) }),
      };
    });
  }

  return {
    queueFieldOperation,
    enqueueWithLease: async ({ wire, attachment, begunWith }) => {
      const identity = access.getVaultIdentity();
      if (identity?.id !== wire.userId || clock.now() > identity.expiresAt) {
        throw offlineError('OFFLINE_LEASE_EXPIRED');
      }
      return await enqueuing.enqueueOperation(wire, [], attachment, begunWith);
    },
  };
}

/** What the screens show for each value that a write sets. */
function chooseStated(
  request: FieldOperationRequest,
  shown: RecordValues | undefined,
): RecordValues | undefined {
  return (
    shown && Object.fromEntries(Object.keys(statedValues(request)).map((name) => [name, shown[name] ?? null]))
  );
}

/** The dependencies and the base version of a write. Comments have neither. */
function planWrite(
  request: FieldOperationRequest,
  view: QueueIndex,
  stored: StoredPackage | undefined,
): FieldOperationPlan {
  if (request.operationType === 'COMMENT') return { dependsOn: [], baseVersion: 0 };
  const { projectId, snapshotAt: shownAt, baseVersion: shownVersion } = request;
  const resource = operationResourceKey(request);
  const candidates = selectCandidates({ projectId, shownAt }, view.touching(resource), view.get);
  const { dependsOn, baseVersion } = planFieldOperation({ resource, shownVersion }, candidates);
  const drumBefore = stored && findDrumBefore(request, stored, view.list());
  return { dependsOn: [...new Set([...dependsOn, ...(drumBefore ? [drumBefore] : [])])], baseVersion };
}

/** A cable's drum can be set at either end, so a new choice depends on the previous one and can't overtake it. */
function findDrumBefore(
  { objectId, payload }: FieldOperationRequest,
  stored: StoredPackage,
  queue: readonly QueuedOperation[],
): string | undefined {
  const ends = 'cableDrumId' in payload ? findCableOfEnd(stored, objectId)?.ends : undefined;
  const isDrumOfCable = ({ wire }: QueuedOperation) =>
    'cableDrumId' in wire.payload && ends?.some(({ id }) => id === wire.objectId);
  return ends && selectPackageOperations(stored, queue).findLast(isDrumOfCable)?.wire.operationId;
}
