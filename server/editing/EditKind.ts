import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { Change } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import type { PendingCorrectionRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type Dependents, nothingDepends } from './findDependents.ts';

/**
 * A record as the edit dialog reads it: the fields that it shows and writes, and ids that lead to the record's
 * page.
 */
export type EditedRecord = FieldValues & { readonly version: number };

/** The plan in force that must be revised first, and the correction that takes effect with the new revision. */
export interface NeededRevision {
  readonly plan: PlanRecord;
  readonly correction: Omit<PendingCorrectionRecord, 'isSourceCorrection'> | null;
}

/**
 * Fields that are written together. The input of `write` contains the version and every field of the group, with
 * the current value if the request didn't contain the field.
 */
interface FieldGroup<Thing> {
  readonly fields: readonly string[];
  readonly write: (project: ProjectRecord, thing: Thing, change: Change, input: FieldValues) => void;
}

interface KindDefinition<Thing> {
  readonly find: (project: ProjectRecord, id: string) => Thing | undefined;
  readonly read: (thing: Thing) => EditedRecord;
  /** Fields whose changes take effect immediately. */
  readonly metadata?: FieldGroup<Thing>;
  /** Fields that other work depends on, so that the user sees a preview of each change first. */
  readonly technical?: FieldGroup<Thing> & {
    readonly findDependents: (project: ProjectRecord, thing: Thing) => Dependents;
    /** Returns the plan to revise first if the plan in force relies on the current values, otherwise undefined. */
    readonly findRevision?: (
      project: ProjectRecord,
      thing: Thing,
      input: FieldValues,
    ) => NeededRevision | undefined;
  };
}

interface OpenGroup {
  readonly fields: readonly string[];
  readonly write: (change: Change, input: FieldValues) => void;
}

/** An object of any kind, opened for editing. */
export interface EditedObject {
  readonly read: () => EditedRecord;
  readonly metadata: OpenGroup;
  readonly technical: OpenGroup;
  readonly findDependents: () => Dependents;
  readonly findRevision: (input: FieldValues) => NeededRevision | undefined;
}

export type EditKind = (project: ProjectRecord, id: string) => EditedObject | undefined;

export function defineKind<Thing>({
  find,
  read,
  metadata = nothingToWrite,
  technical = { ...nothingToWrite, findDependents: () => nothingDepends },
}: KindDefinition<Thing>): EditKind {
  return (project, id) => {
    const thing = find(project, id);
    if (thing === undefined) return undefined;
    const open = ({ fields, write }: FieldGroup<Thing>): OpenGroup => {
      return { fields, write: (change, input) => write(project, thing, change, input) };
    };
    return {
      read: () => read(thing),
      metadata: open(metadata),
      technical: open(technical),
      findDependents: () => technical.findDependents(project, thing),
      findRevision: (input) => technical.findRevision?.(project, thing, input),
    };
  };
}

const nothingToWrite = {
  fields: [],
  write: () => {
    throw new Refusal(400, 'VALIDATION_ERROR');
  },
};
