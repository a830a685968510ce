import type { PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { OperationObjectType, OperationType } from '../../core/contracts/operations.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import { describeCableFromObject } from '../../core/display/cableLabelFromObject.ts';
import { nameCableBesideEnds } from '../../core/display/nameCable.ts';
import { isHouseDistribution } from '../../offline/work/isHouseDistribution.ts';
import { translate, translateFirst } from '../../translations/translate.ts';

/** What is written when a check is ticked: on which kind of record, and in which member of the payload. */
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

/** One thing to tick off, as the stored package has it. */
export interface FieldCheck {
  readonly operationType: CheckType;
  /** Of the object, or of its part that the tick is about. */
  readonly recordId: string;
  /** Of a checklist item. */
  readonly code?: string;
  readonly label: string;
  /** What else helps to find it. */
  readonly about?: string;
  readonly isDone: boolean;
  readonly version: number;
}

/** The checklist of a cabinet or closure. Cassettes are counted instead. */
export function listChecklist(object: WorkObject, snapshot: SnapshotData, hasCables: boolean): FieldCheck[] {
  const { checklist = [], cableLabelInstalled = false, labelVersion = 0 } = snapshot;
  const isKvz = object.kind === 'Kvz';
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
        version,
      },
    ];
  });
  // With cables each of them has labels of its own.
  if (!isKvz || hasCables) return items;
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

/** The cables of a closure that are to be made ready for splicing. */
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
