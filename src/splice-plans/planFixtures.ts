import type {
  MuffeSpliceAssignment,
  MuffeSplicePlan,
  PlanValidation,
} from '../core/contracts/splicePlans.ts';
import { makeCable, projectId } from '../editing/editingFixtures.ts';

const planId = 'aaaaaaaa-0000-4000-8000-000000000010';
const muffeId = 'bbbbbbbb-0000-4000-8000-000000000001';

/** A closure's draft, for tests. */
export function makeMuffePlan(fields: Partial<MuffeSplicePlan> = {}): MuffeSplicePlan {
  const cable = makeCable();
  return {
    id: planId,
    projectId,
    muffeId,
    revision: 1,
    version: 4,
    status: 'DRAFT',
    active: false,
    note: null,
    distributionConfirmed: false,
    required: 2,
    completed: 0,
    replacesPlanId: null,
    approvedAt: null,
    topologyFresh: true,
    planComplete: true,
    cables: [{ connectionId: cable.id, role: 'INCOMING', cable, assigned: 2, reserved: 0, unallocated: 6 }],
    ...fields,
  };
}

export function makeAssignment(number: number, isDone = false): MuffeSpliceAssignment {
  const digits = String(number).padStart(4, '0');
  const tube = (side: number, cableLabel: string) => ({
    id: `dddddddd-0000-4000-8000-0000000${side}${digits}`,
    connectionId: makeCable().id,
    number,
    rezizCount: 12,
    designation: null,
    origin: side === 1 ? ('POP' as const) : ('DISTRIBUTION' as const),
    cableLabel,
  });
  return {
    id: `eeeeeeee-0000-4000-8000-00000000${digits}`,
    planId,
    muffeId,
    note: null,
    source: tube(1, 'HK 1'),
    target: tube(2, 'VK 1'),
    requiresKvzReady: false,
    progress: {
      completed: isDone,
      version: 3,
      completionSource: 'WORKER',
      completedAt: null,
      updatedAt: '2026-12-01T08:00:00.000Z',
      updatedBy: null,
    },
  };
}

/** The validation of a draft that can be approved and replaces a plan with completed splices. */
export function makeValidation(fields: Partial<PlanValidation> = {}): PlanValidation {
  return {
    valid: true,
    errors: [],
    unallocated: 0,
    required: 2,
    completedResetCount: 2,
    changedCompletedCount: 1,
    unchangedCompletedCount: 1,
    comparison: {
      oldPlanId: 'aaaaaaaa-0000-4000-8000-000000000009',
      unchanged: 1,
      changed: 1,
      removed: 0,
      added: 0,
      completedBefore: 2,
      unchangedCompleted: 1,
      changedCompleted: 1,
      identityKnown: true,
    },
    replacement: true,
    validationToken: 'f'.repeat(64),
    ...fields,
  };
}
