import type { OfflinePackage, PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { OperationWire } from '../../core/contracts/operations.ts';
import type { RecordValues } from '../offlineTypes.ts';
import { indexPackage } from './indexPackage.ts';

export type OperationContent = Pick<OperationWire, 'objectId' | 'operationType'> & {
  readonly payload: object;
};

/** The values that an operation sets. If data and queue already have them, the operation is redundant. */
export function statedValues({ operationType, payload }: Omit<OperationContent, 'objectId'>): RecordValues {
  if ('code' in payload && 'completed' in payload)
    return { code: payload.code, completed: payload.completed };
  if (operationType === 'SPLICE_START') return { started: true };
  if (operationType === 'SPLICE_COMPLETE') return { started: true, completed: true };
  return { ...payload };
}

/**
 * The package's values for the members that `statedValues` returns, plus `version` and, if known, `updatedById`; for
 * a cable end also `cableId`. Undefined for operations without stored values, such as comments and photos.
 */
export function findStoredValues(
  offlinePackage: OfflinePackage,
  write: OperationContent,
): RecordValues | undefined {
  const { objectId, operationType, payload } = write;
  const index = indexPackage(offlinePackage);
  const data = offlinePackage.snapshots[index.snapshots.get(objectId)?.[0] ?? -1]?.data;
  switch (operationType) {
    case 'KVZ_CHECKLIST':
    case 'LEGACY_KVZ_CHECKLIST':
    case 'MUFFE_CHECKLIST': {
      const code = 'code' in payload ? payload.code : undefined;
      const entry = data?.checklist?.find((candidate) => (candidate.item?.code ?? candidate.code) === code);
      return (
        entry && {
          code,
          completed: entry.completed,
          version: entry.version,
          updatedById: entry.updatedBy?.id,
        }
      );
    }
    case 'KVZ_CASSETTES':
      return data && { installed: data.installedCassettes, version: data.cassetteVersion };
    case 'KVZ_READY':
      return data && { completed: data.spliceReady };
    case 'KVZ_LABEL':
      return data && { installed: data.cableLabelInstalled, version: data.labelVersion };
    case 'MUFFE_CASSETTES':
      return data && { installedCassettes: data.installedCassettes ?? null, version: data.cassettesVersion };
    case 'MUFFE_DIRECTION':
      return data?.works?.find(({ id }) => id === objectId);
    case 'POP_INSTALLATION':
      return data && { completed: data.installationCompleted, version: data.installationVersion };
    case 'CABLE_MARKER':
      return findMarkerValues(findCableOfEnd(offlinePackage, objectId), objectId);
    case 'SPLICE_START':
    case 'SPLICE_COMPLETE': {
      const owner = offlinePackage.objects[index.objects.get(objectId)?.[0] ?? -1];
      const progress = owner?.assignments?.find(({ id }) => id === objectId)?.progress;
      return (
        progress && {
          started: progress.completed || Boolean(progress.startedAt),
          completed: progress.completed,
          version: progress.version,
          updatedById: progress.updatedBy?.id,
        }
      );
    }
    case 'KVZ_LENGTH':
    case 'COMMENT':
    case 'PHOTO_UPLOAD':
    case 'PHOTO_DELETE':
      return undefined;
  }
}

export function findCableOfEnd(offlinePackage: OfflinePackage, endId: string): PackageCable | undefined {
  return offlinePackage.cables[indexPackage(offlinePackage).cables.get(endId)?.[0] ?? -1];
}

function findMarkerValues(cable: PackageCable | undefined, endId: string): RecordValues | undefined {
  const end = cable?.ends.find(({ id }) => id === endId);
  if (!cable || !end) return undefined;
  const { marker, physicalLabelInstalled, version } = end;
  return {
    // The server sends a marker as a string if a number would lose digits.
    marker: marker === null || marker === undefined || marker === '' ? null : Number(marker),
    physicalLabelInstalled,
    cableDrumId: cable.cableDrumId,
    cableId: cable.id,
    version,
  };
}
