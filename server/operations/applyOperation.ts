import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { OperationWire } from '../../src/core/contracts/operations.ts';
import type { Change } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import type { AppliedOperation, ProjectRecord } from '../records/project.ts';
import { type PlannedChange, planOperation } from './planOperation.ts';

/**
 * Applies an operation once. If it was applied before, its first result is returned unchanged. A refused operation
 * may be sent again, but never with other content under the same id.
 */
export function applyOperation(
  project: ProjectRecord,
  wire: OperationWire,
  change: Change,
  plan: () => PlannedChange = () => planOperation(project, wire),
): AppliedOperation {
  holdToFirst(project, wire);
  const known = project.appliedOperations.get(wire.operationId);
  if (known !== undefined) return known;
  if (wire.userId !== change.userId) throw new Refusal(403, 'OFFLINE_ACCOUNT_MISMATCH');
  if (wire.projectId !== project.id) throw new Refusal(400, 'VALIDATION_ERROR');
  if (!wire.dependsOn.every((id) => project.appliedOperations.has(id))) {
    throw new Refusal(409, 'OFFLINE_DEPENDENCY_PENDING');
  }
  const { isSatisfied, apply } = plan();
  if (!isSatisfied) apply(change, wire.baseVersion);
  const result: AppliedOperation = {
    applied: true,
    appliedAt: change.at,
    ...(isSatisfied && { resolution: 'ALREADY_SATISFIED' }),
  };
  project.appliedOperations.set(wire.operationId, result);
  return result;
}

const sentByProject = new WeakMap<ProjectRecord, Map<string, OperationWire>>();

/** The first content received under each operation id, applied or not. Lost when the server restarts. */
export function sentOperations(project: ProjectRecord): Map<string, OperationWire> {
  const sent = sentByProject.get(project) ?? new Map();
  sentByProject.set(project, sent);
  return sent;
}

function holdToFirst(project: ProjectRecord, wire: OperationWire): void {
  const sent = sentOperations(project);
  const first = sent.get(wire.operationId) ?? wire;
  sent.set(wire.operationId, first);
  if (canonicalJson(first) !== canonicalJson(wire)) throw new Refusal(409, 'OFFLINE_OPERATION_MISMATCH');
}
