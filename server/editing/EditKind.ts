import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { Change } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import type { PendingCorrectionRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type Dependents, nothingDepends } from './findDependents.ts';

/** A record as the edit dialog reads it: what it shows and writes, and what leads to the record's page. */
export type EditedRecord = FieldValues & { readonly version: number };

/** The plan in force that has to be replaced first, and what changes together with it. */
export interface NeededRevision {
  readonly plan: PlanRecord;
  readonly correction: Omit<PendingCorrectionRecord, 'isSourceCorrection'> | null;
}

/**
 * Fields that are written together. What is written holds the version and every field of the group, as it was sent or
 * else as it is.
 */
interface FieldGroup<Thing> {
  readonly fields: readonly string[];
  readonly write: (project: ProjectRecord, thing: Thing, change: Change, input: FieldValues) => void;
}

interface KindDefinition<Thing> {
  readonly find: (project: ProjectRecord, id: string) => Thing | undefined;
  readonly read: (thing: Thing) => EditedRecord;
  /** What is changed at once. */
  readonly metadata?: FieldGroup<Thing>;
  /** What other work depends on, so that a change is previewed. */
  readonly technical?: FieldGroup<Thing> & {
    readonly findDependents: (project: ProjectRecord, thing: Thing) => Dependents;
    /** Tells a change that has to wait, because a plan in force counts on the present values. */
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

/** One object of any kind. */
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
