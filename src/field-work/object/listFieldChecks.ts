import { MuffeChecklistCode, OfflineKvzChecklistCode } from '../../core/contracts/enumerations.ts';
import type { PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { OperationObjectType, OperationType } from '../../core/contracts/operations.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import { describeCableFromObject } from '../../core/display/cableLabelFromObject.ts';
import { nameCableBesideEnds } from '../../core/display/nameCable.ts';
import { isHouseDistribution } from '../../offline/work/isHouseDistribution.ts';
import { translate, translateFirst } from '../../translations/translate.ts';

/** What each type of check writes: the type of the record, and the payload's member for the value. */
export const CHECK_FORMS = {
  KVZ_CHECKLIST: { objectType: 'Kvz', member: 'completed' },
  KVZ_LABEL: { objectType: 'Kvz', member: 'installed' },
  MUFFE_CHECKLIST: { objectType: 'Muffe', member: 'completed' },
  MUFFE_DIRECTION: { objectType: 'MuffeCableWork', member: 'prepared' },
  POP_INSTALLATION: { objectType: 'Pop', member: 'completed' },
} as const satisfies Partial<
  Record<OperationType, { readonly objectType: OperationObjectType; readonly member: string }>
>;
export type CheckType = keyof typeof CHECK_FORMS;

/** Something that a crew can check, such as a checklist item, as stored in the package. */
export interface FieldCheck {
  readonly operationType: CheckType;
  /** The id of the object, or of the direction that is checked. */
  readonly recordId: string;
  /** Only for checklist items. */
  readonly code?: string;
  readonly label: string;
  /** Further text that helps the crew to identify the item. */
  readonly about?: string;
  readonly isDone: boolean;
  /** Set for a checklist item that this version doesn't know yet: the contracts refuse its code. */
  readonly isReadOnly?: boolean;
  readonly version: number;
}

/**
 * The checklist of a cabinet or closure. Excludes a cabinet's cassettes, which are counted instead of checked.
 * `withoutLabel` also excludes the check for the label of the cabinet's cable.
 */
export function listChecklist(
  object: WorkObject,
  snapshot: SnapshotData,
  withoutLabel: boolean,
): FieldCheck[] {
  const { checklist = [], cableLabelInstalled = false, labelVersion = 0 } = snapshot;
  const isKvz = object.kind === 'Kvz';
  const knownCode = isKvz ? OfflineKvzChecklistCode : MuffeChecklistCode;
  const items = checklist.flatMap(({ item, code: ownCode, completed, version }): FieldCheck[] => {
    const code = item?.code ?? ownCode ?? '';
    if (isKvz && code === 'CASSETTES') return [];
    return [
      {
        operationType: isKvz ? 'KVZ_CHECKLIST' : 'MUFFE_CHECKLIST',
        recordId: object.id,
        code,
        label: translateFirst(labelKeys(object, snapshot, code, item?.translationKey)) ?? code,
        isDone: completed,
        ...(!knownCode.safeParse(code).success && { isReadOnly: true }),
        version,
      },
    ];
  });
  if (!isKvz || withoutLabel) return items;
  return [
    ...items,
    {
      operationType: 'KVZ_LABEL',
      recordId: object.id,
      label: translate('cableLabelInstalled'),
      isDone: cableLabelInstalled,
      version: labelVersion,
    },
  ];
}

/** The directions of a closure: its cables that must be prepared for splicing. */
export function listDirections(
  { id: muffeId }: WorkObject,
  { works = [] }: SnapshotData,
  cables: readonly PackageCable[],
): FieldCheck[] {
  return works.map(({ id, connectionId, prepared, version }) => {
    const cable = cables.find((candidate) => candidate.id === connectionId);
    return {
      operationType: 'MUFFE_DIRECTION',
      recordId: id,
      label: cable ? nameCableBesideEnds(cable, cables) : translate('reziz.physicalCable'),
      about: cable && describeCableFromObject(cable, muffeId),
      isDone: prepared,
      version,
    };
  });
}

export function describePopInstallation({ id }: WorkObject, snapshot: SnapshotData): FieldCheck {
  const { installationCompleted = false, installationVersion = 0 } = snapshot;
  return {
    operationType: 'POP_INSTALLATION',
    recordId: id,
    label: translate('work.popInstalled'),
    isDone: installationCompleted,
    version: installationVersion,
  };
}

function labelKeys(object: WorkObject, snapshot: SnapshotData, code: string, own = ''): string[] {
  if (object.kind === 'Kvz') return [own, `checklist.${code}`];
  if (isHouseDistribution(object, snapshot)) return [`houseDistribution.checklist.${code}`];
  return [`offlineField.muffe.${code}`];
}
