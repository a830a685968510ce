import type { OperationWire } from '../../src/core/contracts/operations.ts';
import type { Change } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import type { AppliedOperation, ProjectRecord } from '../records/project.ts';
import { type PlannedChange, planOperation } from './planOperation.ts';

/**
 * Applies an operation once. One that was applied before gets its first result again, word for word. Refusals are
 * thrown and not remembered: the same operation may come again.
 */
export function applyOperation(
  project: ProjectRecord,
  wire: OperationWire,
  change: Change,
  plan: () => PlannedChange = () => planOperation(project, wire),
): AppliedOperation {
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
