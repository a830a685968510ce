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

/** Names the object or cable that an operation is about. */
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

/** A marker is listed under its cable, any other work on a cable under the object where it was done. */
function nameCableWork({ wire, cable }: QueuedOperation) {
  const [name, place] = [cable?.name, cable?.place?.name];
  return wire.operationType === 'CABLE_MARKER'
    ? { title: name, detail: place }
    : { title: place, detail: name };
}

/** Describes the content of an operation, most important part first. */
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
    // A marker needs no name, unless the user has to compare it with the server's value.
    ...listEndValues(operation, findPackage(operation, packages)).map(({ member, name, entered }) =>
      !name || (member === 'marker' && operation.syncStatus !== 'CONFLICT') ? entered : `${name}: ${entered}`,
    ),
    ...['installed', 'installedCassettes', 'completed', 'prepared', 'text'].map(
      (name) => payload.has(name) && nameValue(payload.get(name)),
    ),
  ];
  return parts.filter(Boolean).join(' · ');
}

/** Names the type of an operation and describes its content. */
export function nameEntry(operation: QueuedOperation, packages: readonly StoredPackage[]): string {
  const done = translate(`offlineField.operations.${operation.wire.operationType}`);
  return [done, queuedPayloadSummary(operation, packages)].filter(Boolean).join(' · ');
}

/** Explains why an operation wasn't delivered, or why it is no longer sent. */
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

/** The package's value for what an operation changes, or a text that says why it is unknown. */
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

/**
 * The package's value for the first thing that an operation sets. For a splice, this is always whether it is done,
 * even if the operation only starts it.
 */
function readStoredValue({ wire }: QueuedOperation, stored: StoredPackage): unknown {
  const [name = 'completed'] = Object.keys(wire.payload).filter((member) => member !== 'code');
  return findStoredValues(stored, wire)?.[name];
}

function nameValue(value: unknown): string {
  if (typeof value === 'boolean') return translate(value ? 'yes' : 'no');
  if (value === null) return translate('notSpecified');
  return String(value);
}
