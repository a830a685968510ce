import type { PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import { type OperationWire, parseOperationWire } from '../../core/contracts/operations.ts';
import type { WorkAssignment, WorkObject } from '../../core/contracts/work.ts';
import type { QueuedOperation, StoredPackage } from '../offlineTypes.ts';

// Minimal records for tests: a test only specifies the members that matter to it.

/** A readable and deterministic id, such as testId('a1'). */
export function testId(name: string): string {
  const hex = Array.from(name, (letter) => letter.charCodeAt(0).toString(16)).join('');
  return `${hex.padEnd(8, '0').slice(0, 8)}-0000-4000-8000-${hex.slice(8).padEnd(12, '0').slice(0, 12)}`;
}

export const USER_ID = testId('crew');
export const PROJECT_ID = testId('site');
export const ISSUED_AT = '2026-03-01T08:00:00.000Z';

export function testObject(name: string, members: Partial<WorkObject> = {}): WorkObject {
  return {
    id: testId(name),
    kind: 'Kvz',
    label: name,
    status: 'ACTIVE',
    progress: { percent: 50, planningComplete: true },
    ...members,
  };
}

export function testAssignment(name: string, members: Partial<WorkAssignment> = {}): WorkAssignment {
  return { id: testId(name), progress: { completed: false, version: 0 }, ...members };
}

export function testCable(name: string, members: Partial<PackageCable> = {}): PackageCable {
  return { id: testId(name), label: name, ends: [], ...members };
}

/** A package of the given objects, each with its snapshot data. */
export function testPackage(
  objects: readonly (readonly [WorkObject, SnapshotData])[],
  members: Partial<StoredPackage> = {},
): StoredPackage {
  return {
    schemaVersion: 1,
    user: { id: USER_ID },
    project: { id: PROJECT_ID, name: 'Ausbau Nordstadt' },
    objects: objects.map(([object]) => object),
    snapshots: objects.map(([{ id }, data]) => ({ id, data })),
    cables: [],
    comments: [],
    activity: [],
    progress: { percent: 50 },
    issuedAt: ISSUED_AT,
    expiresAt: '2100-01-01T00:00:00.000Z',
    objectCount: objects.length,
    assignmentCount: 0,
    bytes: 1000,
    ...members,
  };
}

/** A queued operation that passes validation. */
export function testOperation(
  localSequence: number,
  wire: Pick<OperationWire, 'operationType' | 'objectType' | 'objectId'> & {
    readonly payload: object;
    readonly dependsOn?: readonly string[];
    readonly projectId?: string;
    readonly userId?: string;
  },
  state: Partial<Omit<QueuedOperation, 'wire' | 'localSequence'>> = {},
): QueuedOperation {
  return {
    wire: parseOperationWire({
      schemaVersion: 1,
      operationId: testId(`op${localSequence}`),
      userId: USER_ID,
      projectId: PROJECT_ID,
      baseVersion: 0,
      createdAt: '2026-03-01T09:00:00.000Z',
      ...(wire.operationType.startsWith('SPLICE_') && {
        plan: { id: testId('plan'), version: 1, signature: 's'.repeat(64) },
      }),
      ...wire,
    }),
    localSequence,
    syncStatus: 'PENDING',
    lastError: null,
    retryCount: 0,
    nextRetryAt: 0,
    effects: [],
    ...state,
  };
}
