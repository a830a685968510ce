import type { FieldValues } from '../../src/core/contracts/editing.ts';
import {
  APPLICATION_FIELDS,
  type ApplicationKind,
  REFERENCE_KINDS,
} from '../../src/core/contracts/importApplication.ts';
import type { ApplicationItemRecord } from '../records/documents.ts';
import { readCreation } from './creatableKinds.ts';
import { type FindReferred, type Referred, targetOf } from './findReferred.ts';

/**
 * Kinds whose address and note an import may overwrite. Other changes of existing objects need another workflow.
 */
const updatedKinds: readonly ApplicationKind[] = ['Pop', 'Schacht', 'Kvz'];

export function isUpdatable({ objectType, targetId }: ApplicationItemRecord): boolean {
  return targetId !== null && updatedKinds.includes(objectType);
}

/** Returns the codes of all reasons why an item can't be imported, regardless of the other selected items. */
export function findFaults(item: ApplicationItemRecord, refer: FindReferred): string[] {
  switch (item.action) {
    case 'SKIP':
      return [];
    case 'CONFLICT':
      return ['IMPORT_UNRESOLVED_CONFLICT'];
    case 'CREATE':
      return findCreationFaults(item, refer);
    default: {
      const isKnown = targetOf(item) !== null && refer(item.id) !== undefined;
      if (!isKnown) return ['IMPORT_TARGET_REQUIRED'];
      return item.action === 'UPDATE_DRAFT' && !isUpdatable(item) ? ['IMPORT_TECHNICAL_CHANGE_REQUIRED'] : [];
    }
  }
}

/** Lists the objects that the fields of an item refer to, with the kinds that each field allows. */
export function listReferred({ objectType, fields }: ApplicationItemRecord, refer: FindReferred) {
  return APPLICATION_FIELDS[objectType].flatMap(
    (field): { kinds: readonly string[]; referred?: Referred }[] => {
      const kinds = REFERENCE_KINDS[field];
      if (kinds === undefined || fields[field] === undefined) return [];
      const referred = refer(fields[field]);
      return [referred ? { kinds, referred } : { kinds }];
    },
  );
}

function findCreationFaults(item: ApplicationItemRecord, refer: FindReferred): string[] {
  const { objectType, fields } = item;
  const references = listReferred(item, refer);
  const isCable = objectType === 'CableConnection';
  // Missing ends of a cable are reported with a separate code below.
  const known = isCable ? { endAKey: '', endBKey: '', ...fields } : fields;
  const isWhole = readCreation(objectType, known) !== undefined;
  const faults: readonly (readonly [code: string, isThere: boolean])[] = [
    ['IMPORT_FIELDS_REQUIRED', !isWhole || references.some(({ referred }) => referred === undefined)],
    [
      'IMPORT_DEPENDENCY_TYPE',
      references.some(({ kinds, referred }) => referred !== undefined && !kinds.includes(referred.kind)),
    ],
    ['IMPORT_SUPPORTED_ENDS_REQUIRED', isCable && !hasSupportedEnds(fields, refer)],
    ['IMPORT_TECHNICAL_CHANGE_REQUIRED', objectType === 'Microduct' && isLaid(refer(fields.bundleKey))],
    ...findSpliceFaults(item, refer),
  ];
  return faults.flatMap(([code, isThere]) => (isThere ? [code] : []));
}

function hasSupportedEnds({ endAKey, endBKey }: FieldValues, refer: FindReferred): boolean {
  const [a, b] = [refer(endAKey), refer(endBKey)];
  return a !== undefined && b !== undefined && a.key !== b.key && [a.kind, b.kind].includes('Muffe');
}

function isLaid(bundle: Referred | undefined): boolean {
  return bundle !== undefined && bundle.key !== bundle.item?.id;
}

/** A tube that is spliced or reserved at a closure or POP. */
export interface SplicedTube {
  readonly cable: Referred;
  readonly number: number;
}

/** The tubes that a splice or reserve uses. At a closure, a splice has the cabinet's tube first. */
export function listSplicedTubes(
  { objectType, fields }: ApplicationItemRecord,
  refer: FindReferred,
): SplicedTube[] {
  const readTube = (cableKey: unknown, number: unknown) => {
    const cable = refer(cableKey);
    return cable !== undefined && typeof number === 'number' ? [{ cable, number }] : [];
  };
  if (objectType !== 'SpliceAssignment' && objectType !== 'SpliceReserve') return [];
  const source = readTube(fields.sourceCableKey, fields.sourceTube);
  const isPair = objectType === 'SpliceAssignment' && refer(fields.ownerKey)?.kind !== 'Pop';
  return isPair ? [...source, ...readTube(fields.targetCableKey, fields.targetTube)] : source;
}

function findSpliceFaults(
  item: ApplicationItemRecord,
  refer: FindReferred,
): (readonly [code: string, isThere: boolean])[] {
  const owner = refer(item.fields.ownerKey);
  const tubes = listSplicedTubes(item, refer);
  const isPair = item.objectType === 'SpliceAssignment' && owner?.kind === 'Muffe';
  const endsAtOwner = ({ cable }: SplicedTube) =>
    [cable.fields.endAKey, cable.fields.endBKey].some((end) => refer(end)?.key === owner?.key);
  return [
    ['IMPORT_FIELDS_REQUIRED', isPair && tubes.length < 2],
    ['IMPORT_TUBE_CAPACITY', tubes.some(({ cable, number }) => number > countTubes(cable.fields))],
    ['IMPORT_WRONG_PHYSICAL_END', owner !== undefined && !tubes.every(endsAtOwner)],
  ];
}

function countTubes({ rezizCount, fibersPerTube }: FieldValues): number {
  return Number(rezizCount ?? 0) / Number(fibersPerTube ?? 1);
}
