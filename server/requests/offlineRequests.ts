/*
 * Lets a device download a project's data, deliver the operations it recorded offline, and ask
 * which of them have arrived. A batch is parsed and checked as a whole before its operations are
 * applied one by one, each with its own result. A replay takes a single operation and plans it
 * under looser rules than a batch does. The project's record of applied operations links these
 * requests: status reads it, and a batch consults it before refusing an operation of another user.
 */
import { z } from 'zod';
import { uuid } from '../../src/core/contracts/fields.ts';
import { type OperationWire, parseOperationWire } from '../../src/core/contracts/operations.ts';
import type { Change } from '../Change.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { applyOperation } from '../operations/applyOperation.ts';
import { planOperation } from '../operations/planOperation.ts';
import { found, Refusal } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import { packageView } from '../views/packageView.ts';

/**
 * The operations stay unknown here because each is parsed separately afterwards, still before the
 * first one is applied.
 */
const BatchInput = z.strictObject({ operations: z.array(z.unknown()).min(1).max(25) });
const StatusInput = z.strictObject({ operationIds: z.array(uuid).max(1000) });
const BlockedInput = z.strictObject({
  deviceId: z.string().min(1).max(100),
  pendingCount: z.int().min(0),
  photoCount: z.int().min(0),
});
// Enough for 25 comments of maximum length, or for 1,000 ids.
const longBody = 1024 * 1024;

/** The requests of a device's offline layer: downloading packages, and delivering recorded work. */
export const offlineRequests = [
  projectRequest('GET /lifecycle', { inTrash: true }, ({ project }) => ({
    deleted: project.deletedAt !== null,
  })),

  projectRequest('GET /offline/package', {}, ({ store, project, user, query, testControls }) => {
    // Without the parameter, ids stays undefined and is passed on as such, which is different from
    // an empty set.
    const ids = query.get('ids')?.split(',');
    return packageView(store, project, user, ids && new Set(ids), testControls.packageLifetime ?? undefined);
  }),

  projectRequest('POST /offline/status', { maxBytes: longBody }, ({ project, read }) => ({
    applied: read(StatusInput).operationIds.filter((id) => project.appliedOperations.has(id)),
  })),

  projectRequest('POST /offline/batch', { maxBytes: longBody }, (call) => {
    const operations = call.read(BatchInput).operations.map(parseOperationWire);
    // If another user recorded a new operation, the whole batch is refused before anything is applied.
    const isForeign = (wire: OperationWire) =>
      wire.userId !== call.user.id && !call.project.appliedOperations.has(wire.operationId);
    if (operations.some(isForeign)) throw new Refusal(403, 'OFFLINE_ACCOUNT_MISMATCH');
    // The operations run one after another in the order sent, so a later one sees the effects of
    // those before it.
    const results = operations.map((wire) => resultOf(call, wire));
    // The test control drops the last result only after everything has been applied: three
    // operations then give two results, although the third took effect.
    return { results: call.testControls.takeOmittedResult() ? results.slice(0, -1) : results };
  }),

  projectRequest('POST /offline/replay', {}, ({ project, bytes, change }) => {
    const wire = parseOperationWire(JSON.parse(bytes.toString()));
    const result = applyOperation(project, wire, change(), () => planReplay(project, wire));
    return { ...result, status: 'SYNCED' };
  }),

  projectRequest('POST /offline/blocked', { inTrash: true }, ({ project, user, read, change }) => {
    const { deviceId, ...counts } = read(BlockedInput);
    // Keyed by device, so a new report replaces the previous one from the same device.
    project.blockedDevices.set(deviceId, { ...counts, userId: user.id, reportedAt: change().at });
    return {};
  }),
];

/** A refused operation doesn't stop the rest of the batch. */
function resultOf({ project, testControls, change }: ProjectCall, wire: OperationWire) {
  const { operationId } = wire;
  const ordered = testControls.takeOperationRefusal(wire.operationType);
  // An ordered refusal returns before the operation is applied, so the project stays unchanged.
  if (ordered !== undefined) return { operationId, status: ordered.status, code: ordered.code };
  try {
    return { operationId, status: 200, result: applyOperation(project, wire, change()) };
  } catch (error) {
    // Only a Refusal becomes an entry in the results. Any other error ends the whole request.
    if (!(error instanceof Refusal)) throw error;
    return { operationId, status: error.status, code: error.code };
  }
}

/** Accepts a stale change of a Muffe's checklist item if nobody has changed the item after the crew recorded it. */
function planReplay(project: ProjectRecord, wire: OperationWire) {
  if (wire.operationType !== 'MUFFE_CHECKLIST') throw new Refusal(400, 'VALIDATION_ERROR');
  const muffe = found(project.muffen.get(wire.objectId));
  const item = found(muffe.checklist.find((candidate) => candidate.code === wire.payload.code));
  const planned = planOperation(project, wire);
  // A change that is already satisfied passes even if the item was updated later, since nothing
  // has to be overwritten. Equal times are accepted too.
  if (!planned.isSatisfied && item.updatedAt > wire.createdAt) throw new Refusal(409, 'STALE_WRITE');
  // Hands over the item's current version in place of the stale one: an operation recorded on
  // version 9 is applied to an item at version 0 as if based on 0.
  return { ...planned, apply: (change: Change) => planned.apply(change, item.version) };
}
