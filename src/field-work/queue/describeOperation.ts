import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { findStoredValues } from '../../offline/packages/findStoredValues.ts';
import { indexPackage } from '../../offline/packages/indexPackage.ts';
import { mayArriveThoughDiscarded } from '../../offline/queue/classifyOperation.ts';
import { describeSpliceBlock } from '../../offline/work/describeSpliceBlock.ts';
import { explainPhotoLimit } from '../../photos/explainPhotoLimit.ts';
import { choosePhotoPolicy } from '../../photos/photoSettings.ts';
import { translate, translateFirst } from '../../translations/translate.ts';
import { findRefusedPackage } from './findEntryAgain.ts';
import { listEndValues } from './listEndValues.ts';

/** Names the object, cable or closure that an operation is about. */
export function queuedObjectLabel(operation: QueuedOperation, packages: readonly StoredPackage[]): string {
  const objectId = operation.splice?.objectId ?? operation.wire.objectId;
  for (const stored of packages) {
    const index = indexPackage(stored);
    const object = stored.objects[index.objects.get(objectId)?.[0] ?? -1];
    if (object) {
      return [nameObject({ label: object.label, kind: object.kind }), cleanLabel(object.address, '')]
        .filter(Boolean)
        .join(' · ');
    }
    const cable = stored.cables[index.cables.get(objectId)?.[0] ?? -1];
    if (cable) return nameCable(cable, stored.cables);
    const snapshot = stored.snapshots[index.snapshots.get(objectId)?.[0] ?? -1];
    const owner = stored.objects.find(({ id }) => id === snapshot?.id);
    if (owner) return nameObject(owner);
  }
  return nameCableWork(operation).title || translate('offlineField.objectUnavailable');
}

/** A marker is entered under its cable, all else under the closure. */
function nameCableWork({ wire, cable }: QueuedOperation) {
  const [name, place] = [cable?.name, cable?.place?.name];
  return wire.operationType === 'CABLE_MARKER'
    ? { title: name, detail: place }
    : { title: place, detail: name };
}

/** What an operation says, in the order in which one reads it. */
export function queuedPayloadSummary(operation: QueuedOperation, packages: readonly StoredPackage[]): string {
  const { wire, lastError, splice } = operation;
  if (lastError === 'OFFLINE_ACCESS_REVOKED') return translate('offlineField.objectUnavailable');
  const payload = new Map<string, unknown>(Object.entries(wire.payload));
  const code = payload.get('code');
  const parts = [
    splice?.pair,
    nameCableWork(operation).detail,
    code !== undefined &&
      (translateFirst([`checklist.${code}`, `offlineField.muffe.${code}`]) ?? String(code)),
    // Alone a reading needs no name, unless somebody has to compare it.
    ...listEndValues(operation, findPackage(operation, packages)).map(({ member, name, entered }) =>
      !name || (member === 'marker' && operation.syncStatus !== 'CONFLICT') ? entered : `${name}: ${entered}`,
    ),
    ...['installed', 'installedCassettes', 'completed', 'prepared', 'text'].map(
      (name) => payload.has(name) && nameValue(payload.get(name)),
    ),
  ];
  return parts.filter(Boolean).join(' · ');
}

/** What was done, and what it says. */
export function nameEntry(operation: QueuedOperation, packages: readonly StoredPackage[]): string {
  const done = translate(`offlineField.operations.${operation.wire.operationType}`);
  return [done, queuedPayloadSummary(operation, packages)].filter(Boolean).join(' · ');
}

/** Why it didn't get through, or why nobody sends it any more. */
export function describeRefusal(
  operation: QueuedOperation,
  code: string,
  packages: readonly StoredPackage[],
): string {
  if (mayArriveThoughDiscarded(operation)) return translate('offlineField.cancelledTooLate');
  const { wire } = operation;
  const stored = findPackage(operation, packages);
  const reason =
    describeSpliceBlock(code, stored, wire.objectId) ??
    translateFirst([`photos.errors.${code}`]) ??
    translate('offlineField.conflictHint');
  if (wire.operationType === 'KVZ_CASSETTES') {
    const answering = findRefusedPackage(operation, packages);
    const planned = answering?.snapshots.find(({ id }) => id === wire.objectId)?.data.plannedCassettes;
    const isAbovePlan = typeof planned === 'number' && wire.payload.installed > planned;
    return isAbovePlan ? `${reason} ${translate('offlineField.abovePlan', { planned })}` : reason;
  }
  if (wire.operationType !== 'PHOTO_UPLOAD' || wire.payload.timeSource !== 'GALLERY') return reason;
  const policy = choosePhotoPolicy(stored?.photoPolicy, undefined);
  const wayOn = explainPhotoLimit(code, { source: 'GALLERY', policy, size: wire.payload });
  return [reason, wayOn].filter(Boolean).join(' ');
}

function findPackage({ wire }: QueuedOperation, packages: readonly StoredPackage[]) {
  return packages.find(({ project }) => project.id === wire.projectId);
}

/** The value that the last package holds for what an operation writes, or why it tells none. */
export function loadedServerValue(operation: QueuedOperation, packages: readonly StoredPackage[]): string {
  const stored = findPackage(operation, packages);
  if (!stored || stored.revoked) return translate('offlineField.objectUnavailable');
  return findServerValue(operation, packages) ?? translate('offlineField.refreshRequired');
}

export function findServerValue(
  operation: QueuedOperation,
  packages: readonly StoredPackage[],
): string | undefined {
  const stored = findPackage(operation, packages);
  if (!stored) return undefined;
  const [atEnd, ...further] = listEndValues(operation, stored);
  if (atEnd?.stored !== undefined) {
    const named = [atEnd, ...further].map((value) => `${value.name}: ${value.stored}`);
    return further.length > 0 ? named.join(' · ') : atEnd.stored;
  }
  const value = readStoredValue(operation, stored);
  return value === undefined ? undefined : nameValue(value);
}

/** What the package has in place of what an entry states first. Of a splice, begun or done, it tells whether it is done. */
function readStoredValue({ wire }: QueuedOperation, stored: StoredPackage): unknown {
  const [name = 'completed'] = Object.keys(wire.payload).filter((member) => member !== 'code');
  return findStoredValues(stored, wire)?.[name];
}

function nameValue(value: unknown): string {
  if (typeof value === 'boolean') return translate(value ? 'yes' : 'no');
  if (value === null) return translate('notSpecified');
  return String(value);
}
