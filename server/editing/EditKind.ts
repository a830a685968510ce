import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { Change } from '../Change.ts';
import type { CableEndRecord, CableRecord } from '../records/network.ts';
import type { AssignmentRecord, PendingCorrectionRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** A record as the edit dialog reads it: what it shows and writes, and where it finds the record's page. */
export type EditedRecord = FieldValues & { readonly version: number };

/** Says that a change waits for the approval of a new draft of the plan. */
export interface NeededRevision {
  readonly plan: PlanRecord;
  readonly pendingCorrection: PendingCorrectionRecord | null;
}

/** What is read, planned or built on a record. */
export interface Dependents {
  readonly plans: readonly PlanRecord[];
  readonly splices: readonly AssignmentRecord[];
  readonly cables: readonly CableRecord[];
  readonly ends: readonly CableEndRecord[];
}

interface FieldGroup<Thing, Result> {
  readonly fields: readonly string[];
  /** `input` holds the version and every field of the group: as it was sent, or else as it is. */
  readonly write: (project: ProjectRecord, thing: Thing, change: Change, input: FieldValues) => Result;
}

interface KindDefinition<Thing> {
  readonly find: (project: ProjectRecord, id: string) => Thing | undefined;
  readonly read: (thing: Thing, project: ProjectRecord) => EditedRecord;
  /** What is changed at once. */
  readonly metadata?: FieldGroup<Thing, void>;
  /** What other work depends on: it is previewed before it is changed. */
  readonly technical?: FieldGroup<Thing, NeededRevision | undefined> & {
    readonly findDependents: (project: ProjectRecord, thing: Thing) => Partial<Dependents>;
  };
}

interface OpenGroup<Result> {
  readonly fields: readonly string[];
  readonly write: (change: Change, input: FieldValues) => Result;
}

/** One object, whatever its kind. */
export interface EditedObject {
  readonly read: () => EditedRecord;
  readonly metadata: OpenGroup<void> | undefined;
  readonly technical: OpenGroup<NeededRevision | undefined> | undefined;
  readonly findDependents: () => Partial<Dependents>;
}

/** Opens an object of its kind. */
export type EditKind = (project: ProjectRecord, id: string) => EditedObject | undefined;

export function defineKind<Thing>(definition: KindDefinition<Thing>): EditKind {
  const { find, read, metadata, technical } = definition;
  return (project, id) => {
    const thing = find(project, id);
    if (thing === undefined) return undefined;
    const open = <Result>({ fields, write }: FieldGroup<Thing, Result>): OpenGroup<Result> => {
      return { fields, write: (change, input) => write(project, thing, change, input) };
    };
    return {
      read: () => read(thing, project),
      metadata: metadata && open(metadata),
      technical: technical && open(technical),
      findDependents: () => technical?.findDependents(project, thing) ?? {},
    };
  };
}
