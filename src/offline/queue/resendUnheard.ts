import { parseOperationWire } from '../../core/contracts/operations.ts';
import type {
  FieldOperationRequest,
  OperationEffect,
  OperationPatch,
  QueuedOperation,
  StoredPackage,
} from '../offlineTypes.ts';
import { findCableOfEnd } from '../packages/findStoredValues.ts';
import { listMarkerEffects } from '../packages/listMarkerEffects.ts';
import { snapshotIssuedAt } from '../packages/snapshotIssuedAt.ts';
import { freeFrom } from './freeFrom.ts';
import type { Unheard } from './judgeRefused.ts';

/** Sends a refused operation again, by the record as it is now and with nothing but what is missing there. */
export function resendUnheard(
  unheard: Unheard,
  stored: StoredPackage,
  endedIds: ReadonlySet<string>,
): OperationPatch {
  const { operation, before } = unheard;
  const { wire } = freeFrom(endedIds, operation);
  const payload = composePayload(unheard);
  return {
    wire: parseOperationWire({ ...wire, payload, baseVersion: before.version }),
    effects: findEffects(operation, stored),
    seen: Object.fromEntries(Object.keys(payload).map((name) => [name, before[name] ?? null])),
    shown: undefined,
    syncStatus: 'PENDING',
    lastError: null,
    retryCount: 0,
    nextRetryAt: 0,
  };
}

/** The same as an entry of its own, while the rest waits for somebody's decision. */
export function requestUnheard(unheard: Unheard, stored: StoredPackage): FieldOperationRequest {
  const { operation, before } = unheard;
  const { operationId, projectId, objectId, objectType, operationType } = operation.wire;
  return {
    partOf: operationId,
    projectId,
    objectId,
    objectType,
    operationType,
    payload: composePayload(unheard),
    baseVersion: Number(before.version),
    snapshotAt: snapshotIssuedAt(stored, { objectId }),
    effects: findEffects(operation, stored),
  };
}

function composePayload({ operation, values, before }: Unheard): Record<string, unknown> {
  // Only a drum can be set without telling the marker, too.
  const isMarkerDue = operation.wire.operationType === 'CABLE_MARKER' && !('cableDrumId' in values);
  return { ...(isMarkerDue && { marker: before.marker ?? null }), ...values };
}

function findEffects({ wire, effects }: QueuedOperation, stored: StoredPackage): readonly OperationEffect[] {
  if (wire.operationType !== 'CABLE_MARKER') return effects;
  const end = findCableOfEnd(stored, wire.objectId)?.ends.find(({ id }) => id === wire.objectId);
  return end ? listMarkerEffects(end) : effects;
}
