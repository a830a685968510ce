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
import { canSendEntry, compactFields } from './entryFields.ts';

/** What somebody types of an entry. */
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

/** Every action but a creation is about an object that is there. */
export function lacksTarget({ proposedAction, existingObjectId }: Proposal): boolean {
  return proposedAction !== 'CREATE' && existingObjectId === null;
}

export const EntryForm = z.object({
  version: Version.optional(),
  proposal: z
    .object({
      objectType: z.enum(IMPORT_ENTRY_KINDS),
      fields: z.record(z.string(), z.unknown()),
      proposedAction: z.enum(PROPOSED_ACTIONS),
      existingObjectId: uuid.nullable(),
    })
    .refine(({ objectType, fields }) => canSendEntry(objectType, fields))
    .transform((proposal) => ({
      ...proposal,
      fields: IMPORT_ENTRY_FIELDS[proposal.objectType].parse(proposal.fields),
    })),
});
