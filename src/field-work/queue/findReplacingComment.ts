import { nameObject } from '../../core/display/nameObject.ts';
import type { QueuedOperation, ReplacingComment, StoredPackage } from '../../offline/offlineTypes.ts';
import { findCableOfEnd } from '../../offline/packages/findStoredValues.ts';
import { hasServerRefused, isArchivedCancelled } from '../../offline/queue/classifyOperation.ts';
import { listLaidSince } from '../../offline/queue/findCableWork.ts';
import { translate } from '../../translations/translate.ts';
import { findPackage, nameEndValue } from './describeOperation.ts';
import { listEndValues } from './listEndValues.ts';

interface OfferedComment {
  /** Of the object where it was measured. */
  readonly name: string;
  readonly comment: ReplacingComment;
}

/** What was measured at a cable that is gone, with none in its place: the object keeps it as a comment. */
export function findReplacingComment(
  operation: QueuedOperation,
  packages: readonly StoredPackage[],
): OfferedComment | undefined {
  const { wire, cable } = operation;
  const stored = findPackage(operation, packages);
  if (!cable || !stored || wire.operationType !== 'CABLE_MARKER') return undefined;
  if (!hasServerRefused(operation) || isArchivedCancelled(operation)) return undefined;
  if (findCableOfEnd(stored, wire.objectId) || listLaidSince(cable, stored).length > 0) return undefined;
  const object = stored.objects.find(({ id }) => id === cable.place?.id);
  if (!object) return undefined;
  const values = listEndValues(operation, stored).map(nameEndValue).join(' · ');
  const text = translate('offlineField.goneCable', { cable: cable.name, values });
  return { name: nameObject(object), comment: { objectId: object.id, objectType: object.kind, text } };
}
