import { z } from 'zod';
import { markingsExplanation } from '../../core/contracts/bundles.ts';
import { hasWholeOrNoTubes, wholeTubes } from '../../core/contracts/cables.ts';
import { type Explanation, readExplanation } from '../../core/contracts/Explanation.ts';
import type { EditedRow, FieldValues } from '../../core/contracts/editing.ts';
import type { EntityKind } from '../../core/contracts/enumerations.ts';
import { coordinatesExplanation, hasBothOrNoCoordinates, type Version } from '../../core/contracts/fields.ts';
import type { TextKey } from '../../translations/translate.ts';
import {
  type DuctMarking,
  findUnclearDucts,
  listExtraMarkings,
  type TypedMarking,
  type TypedMarkings,
} from '../cables/listExtraMarkings.ts';
import { canSendFields } from './editFields.ts';
import { pick, technicalDefaults } from './technicalDefaults.ts';

export type EditMode = 'metadata' | 'technical' | 'report' | 'history';

/** The input in the edit dialog. Refetched data doesn't replace it (see `continueEdit`). */
export interface EditForm {
  readonly kind: EntityKind;
  readonly mode: EditMode;
  /** The version of the object on which the input is based. */
  readonly version: Version;
  readonly first: FieldValues;
  readonly values: FieldValues;
  readonly markings: TypedMarkings<TypedMarking>;
  readonly reason: string;
  readonly isSourceCorrection: boolean;
}

/** Values that aren't edited with an `EditField`. */
const controls: readonly string[] = [
  'revision',
  'recheckPending',
  'delete',
  'resolve',
  'dismiss',
  'extraMarkings',
];

const OUTCOMES = ['delete', 'resolve', 'dismiss'] as const;
type Outcome = (typeof OUTCOMES)[number];

/** Decisions about a planned splice or a proposal, such as its removal, with the labels of their checkboxes. */
export const outcomeTexts = {
  delete: 'editing.removeAssignment',
  resolve: 'editing.resolve',
  dismiss: 'editing.dismissProposal',
} as const satisfies Record<Outcome, TextKey>;

const outcomesByKind: Partial<Readonly<Record<EntityKind, readonly Outcome[]>>> = {
  SpliceAssignment: ['delete'],
  SpliceProposal: ['resolve', 'dismiss'],
};

const emptyMarking: TypedMarking = { color: '', identifier: '' };

/** The fields that are cleared when another field changes, since their values belonged to its old value. */
const emptiedBy: Readonly<Record<string, readonly string[] | undefined>> = {
  evsId: ['cassetteId', 'positionId'],
  cassetteId: ['positionId'],
};

export function beginEdit(
  kind: EntityKind,
  asked: EditMode,
  row: EditedRow | undefined,
  fields: readonly string[],
): EditForm {
  // An approved plan can only be changed by a new revision.
  const isApprovedPlan = kind === 'SplicePlan' && row?.status === 'APPROVED';
  const mode = asked === 'metadata' && isApprovedPlan ? 'technical' : asked;
  const first = firstValues(kind, mode, row, fields);
  return {
    kind,
    mode,
    version: row?.version ?? 0,
    first,
    values: first,
    markings: {},
    reason: '',
    isSourceCorrection: false,
  };
}

/**
 * Continues with the typed input after a refetch. If a colleague has changed any field of the form, the input keeps
 * its old version, so that the server refuses it.
 */
export function continueEdit(typed: EditForm | undefined, begun: EditForm): EditForm {
  if (!typed) return begun;
  return isSame(typed.first, begun.first) ? { ...typed, version: begun.version } : typed;
}

/** Returns what was typed since the form was sent, as a change of the saved values; undefined if nothing was. */
export function typedSince(now: EditForm, sent: EditForm): EditForm | undefined {
  const inputOf = ({ values, markings, reason, isSourceCorrection }: EditForm) => {
    return { values, markings, reason, isSourceCorrection };
  };
  if (isSame(inputOf(now), inputOf(sent))) return undefined;
  return { ...now, first: sent.values, version: sent.version + 1 };
}

function isSame(a: object, b: object): boolean {
  return JSON.stringify(a) === JSON.stringify(b);
}

function firstValues(
  kind: EntityKind,
  mode: EditMode,
  row: EditedRow | undefined,
  fields: readonly string[],
): FieldValues {
  if (mode === 'report') return { field: '', incorrect: '', suggested: '', comment: '' };
  if (!row || mode === 'history') return {};
  return mode === 'metadata' ? pick(kind, row, fields) : (technicalDefaults(kind, row) ?? {});
}

export function changeValue(form: EditForm, name: string, value: unknown): EditForm {
  const emptied = (emptiedBy[name] ?? []).filter((field) => field in form.values);
  return {
    ...form,
    values: { ...form.values, [name]: value, ...Object.fromEntries(emptied.map((field) => [field, null])) },
  };
}

/** Chooses one outcome of the record, or none. Outcomes exclude each other. */
export function chooseOutcome(form: EditForm, outcome: Outcome, isChosen: boolean): EditForm {
  const { delete: _delete, resolve: _resolve, dismiss: _dismiss, ...values } = form.values;
  return { ...form, values: isChosen ? { ...values, [outcome]: true } : values };
}

export function markDuct(form: EditForm, { duct, color, identifier }: DuctMarking<TypedMarking>): EditForm {
  return { ...form, markings: { ...form.markings, [duct]: { color, identifier } } };
}

/** Returns the names of the values that are edited with an `EditField`. */
export function listFields(values: FieldValues): readonly string[] {
  return Object.keys(values).filter((name) => !controls.includes(name));
}

/** Returns the requested changes that need no input, such as a new revision. */
export function listSteps(values: FieldValues): readonly string[] {
  return ['revision', 'recheckPending'].filter((name) => values[name] === true);
}

export function offeredOutcomes({ kind, mode }: EditForm): readonly Outcome[] {
  return (mode === 'technical' && outcomesByKind[kind]) || [];
}

export function listOutcomes(changes: FieldValues): readonly Outcome[] {
  return OUTCOMES.filter((outcome) => changes[outcome] === true);
}

/** Returns the markings of the added ducts whose colours repeat. */
export function listAddedDucts({ first, values, markings }: EditForm): readonly DuctMarking<TypedMarking>[] {
  const { ductCount } = values;
  if (typeof ductCount !== 'number') return [];
  // A safeguard against thousands of inputs. Usually `NumberField` has already refused such a number.
  return listExtraMarkings(Math.min(ductCount, 128), markings, emptyMarking, Number(first.ductCount));
}

export function asksForReason({ mode, isSourceCorrection }: EditForm): boolean {
  return mode === 'technical' || (mode === 'metadata' && isSourceCorrection);
}

export function hasReason({ reason }: EditForm): boolean {
  const { length } = reason.trim();
  return length >= 3 && length <= 4000;
}

export function isEdited(form: EditForm): boolean {
  return (
    !isSame(form.values, form.first) || form.isSourceCorrection || (asksForReason(form) && form.reason !== '')
  );
}

/** The rules about several fields. Objects without these fields don't break them. */
const fieldRules = [
  z
    .object({ latitude: z.number().nullable(), longitude: z.number().nullable() })
    .refine(hasBothOrNoCoordinates, { params: coordinatesExplanation }),
  z
    .object({ rezizCount: z.number().nullable(), fibersPerTube: z.number().nullable() })
    .refine(hasWholeOrNoTubes, wholeTubes),
];

/** Returns what prevents the form from being sent. */
export function listProblems(form: EditForm): readonly Explanation[] {
  if (form.mode === 'report') return isEdited(form) ? [] : [{ text: 'editing.emptyReport' }];
  const problems: Explanation[] = [];
  if (asksForReason(form) && !hasReason(form)) problems.push({ text: 'planning.reasonShort' });
  if (form.values.delete) return problems;
  if (!canSendFields(form.values, form.kind)) problems.push({ text: 'validation' });
  const ducts = listAddedDucts(form);
  const areMarked = ducts.every(({ color }) => color !== '') && findUnclearDucts(ducts).length === 0;
  if (!areMarked) problems.push(markingsExplanation);
  const issues = fieldRules.flatMap((rule) => rule.safeParse(form.values).error?.issues ?? []);
  const broken = issues.flatMap((issue) => readExplanation(issue) ?? []);
  // Older records may break a rule. That mustn't prevent changes of other fields.
  const isChanged = (name: string) => form.values[name] !== form.first[name];
  return [...problems, ...broken.filter(({ fields = [] }) => fields.some(isChanged))];
}

/** Returns the changes to send. For a removal, the other fields are ignored. */
export function listChanges(form: EditForm): FieldValues {
  if (form.values.delete) return { delete: true };
  if (!('ductCount' in form.values)) return form.values;
  const extraMarkings = listAddedDucts(form).map(({ color, identifier }) => ({
    color,
    identifier: identifier.trim(),
  }));
  return { ...form.values, extraMarkings };
}
