import type { EditedRow, FieldValues } from '../../core/contracts/editing.ts';
import type { EntityKind } from '../../core/contracts/enumerations.ts';
import { startCableForm } from '../cables/cableForm.ts';
import { readFieldValue } from './editFields.ts';

const fieldsByKind: Partial<Readonly<Record<EntityKind, readonly string[]>>> = {
  Evs: ['number', 'note'],
  Microduct: ['recordedColor', 'identifier', 'diameter', 'note'],
  Muffe: ['schachtId'],
  CableConnection: Object.keys(startCableForm()),
  MicroductBundle: ['ductCount', 'diameter'],
  CableEnd: ['microductId', 'marker', 'markerIssue', 'physicalLabelInstalled'],
  SpliceProposal: ['sourceTubeId', 'evsNumber', 'cassetteNumber', 'positionCode'],
};

const POP_SPLICE = ['sourceTubeId', 'evsId', 'cassetteId', 'positionId', 'note'];
const MUFFE_SPLICE = ['sourceTubeId', 'targetTubeId', 'note'];

/**
 * Returns the current values of the fields on which other work depends, so that a change of them needs a preview.
 * Undefined if there is nothing of this kind to change.
 */
export function technicalDefaults(kind: EntityKind, row: EditedRow): FieldValues | undefined {
  if (kind === 'SplicePlan') {
    if (row.status === 'APPROVED') return { revision: true };
    return row.pendingChanges ? { recheckPending: true } : undefined;
  }
  if (kind === 'SpliceAssignment') return pick(kind, row, row.popId ? POP_SPLICE : MUFFE_SPLICE);
  const fields = fieldsByKind[kind];
  if (!fields) return undefined;
  const leadsToCabinet = kind === 'CableConnection' && row.type === 'MUFFE_TO_KVZ';
  return pick(kind, row, leadsToCabinet ? [...fields, 'kvzId'] : fields);
}

export function pick(kind: EntityKind, row: EditedRow, fields: readonly string[]): FieldValues {
  return Object.fromEntries(fields.map((name) => [name, readFieldValue(name, row[name], kind) ?? null]));
}
