import { z } from 'zod';
import type { FieldValues } from '../../core/contracts/editing.ts';
import {
  IMPORT_ENTRY_KINDS,
  type ImportEntryKind,
  PROPOSED_ACTIONS,
  type ProposedAction,
} from '../../core/contracts/enumerations.ts';
import { uuid, Version } from '../../core/contracts/fields.ts';
import { IMPORT_ENTRY_FIELDS, type ImportEntry } from '../../core/contracts/importEntries.ts';
import { canSendEntry, compactFields, listEntryFields } from './entryFields.ts';

/** What the user enters for an entry. */
export interface Proposal {
  readonly objectType: ImportEntryKind;
  readonly fields: FieldValues;
  readonly proposedAction: ProposedAction;
  readonly existingObjectId: string | null;
}

export const newProposal: Proposal = {
  objectType: 'Kvz',
  fields: {},
  proposedAction: 'CREATE',
  existingObjectId: null,
};

export function readProposal({ objectType, fields, proposedAction, existingOrigin }: ImportEntry): Proposal {
  return {
    objectType,
    fields: compactFields(objectType, fields),
    proposedAction,
    existingObjectId: existingOrigin?.objectId ?? null,
  };
}

/** Whether the user still has to choose an existing object, which every action except CREATE needs. */
export function lacksTarget({ proposedAction, existingObjectId }: Proposal): boolean {
  return proposedAction !== 'CREATE' && existingObjectId === null;
}

const ENTRY_FIELDS = [...new Set(IMPORT_ENTRY_KINDS.flatMap(listEntryFields))];

/**
 * Values of the form. Each field of the entry is a separate value, so that the user's input can be combined with a
 * colleague's change of another field.
 */
export type EntryValues = Omit<Proposal, 'fields'> & FieldValues;

export function spreadFields(fields: FieldValues): FieldValues {
  return Object.fromEntries(ENTRY_FIELDS.map((name) => [name, fields[name] ?? '']));
}

export function toEntryValues({ fields, ...rest }: Proposal): EntryValues {
  return { ...rest, ...spreadFields(fields) };
}

export function toProposal({
  objectType,
  proposedAction,
  existingObjectId,
  ...fields
}: EntryValues): Proposal {
  return { objectType, fields: compactFields(objectType, fields), proposedAction, existingObjectId };
}

export const EntryForm = z
  .looseObject({
    version: Version.optional(),
    objectType: z.enum(IMPORT_ENTRY_KINDS),
    proposedAction: z.enum(PROPOSED_ACTIONS),
    existingObjectId: uuid.nullable(),
  })
  .transform(({ version, ...values }) => ({ version, ...toProposal(values) }))
  .refine(({ objectType, fields }) => canSendEntry(objectType, fields))
  .transform((entry) => ({ ...entry, fields: IMPORT_ENTRY_FIELDS[entry.objectType].parse(entry.fields) }));
