import { COLOR_CODES, type EntityKind, type PlanCableRole } from '../../core/contracts/enumerations.ts';
import type { SearchedKind } from '../../core/contracts/objectSearch.ts';
import type { DecimalLimits } from '../../core/display/decimals.ts';
import { MARKER_LIMITS } from '../cables/cableEnds.ts';
import { cableFormNumbers } from '../cables/cableForm.ts';
import { readStoredNumber } from '../forms/readStoredNumber.ts';

interface ReferenceField {
  readonly kind: SearchedKind;
  /** Whether only objects that the splice plan includes can be chosen. */
  readonly isOfPlan?: boolean;
  readonly role?: PlanCableRole;
  /** The field with the id of the parent object, to which the search is limited. */
  readonly parentField?: string;
}

const EDIT_REFERENCE_FIELDS: Readonly<Record<string, ReferenceField | undefined>> = {
  schachtId: { kind: 'Schacht' },
  kvzId: { kind: 'Kvz' },
  microductId: { kind: 'Microduct' },
  sourceTubeId: { kind: 'CableTube', isOfPlan: true, role: 'INCOMING' },
  targetTubeId: { kind: 'CableTube', isOfPlan: true, role: 'OUTGOING' },
  evsId: { kind: 'Evs', isOfPlan: true },
  cassetteId: { kind: 'EvsCassette', isOfPlan: true, parentField: 'evsId' },
  positionId: { kind: 'EvsPosition', isOfPlan: true, parentField: 'cassetteId' },
};

const EVS_NUMBER = { min: 1, max: 1_000_000, places: 0 };

export const EDIT_NUMERIC_FIELDS: Readonly<Record<string, DecimalLimits | undefined>> = {
  ...cableFormNumbers,
  latitude: { min: -90, max: 90 },
  longitude: { min: -180, max: 180 },
  diameter: { min: 0.001, max: 1000 },
  ductCount: { min: 1, max: 128, places: 0 },
  evsNumber: EVS_NUMBER,
  cassetteNumber: { min: 1, max: 3, places: 0 },
  marker: MARKER_LIMITS,
};

export const EDIT_REQUIRED_FIELDS: readonly string[] = ['name', 'number', 'address', 'designation'];

export const EDIT_FIELD_CHOICES: Readonly<Record<string, readonly string[] | undefined>> = {
  status: ['ACTIVE', 'ARCHIVED'],
  recordedColor: COLOR_CODES,
  origin: ['UNKNOWN', 'POP', 'DISTRIBUTION'],
  positionCode: ['A', 'B'],
};

const LONG_TEXTS: readonly string[] = ['note', 'description', 'cableNote', 'markerIssue'];

export type EditInput =
  | ({ readonly type: 'reference' } & ReferenceField)
  | { readonly type: 'flag' }
  | { readonly type: 'offered' }
  | { readonly type: 'choice'; readonly options: readonly string[]; readonly hasStandard: boolean }
  | { readonly type: 'longText' }
  | { readonly type: 'number'; readonly limits: DecimalLimits }
  | { readonly type: 'text'; readonly maxLength: number };

interface EditedField {
  readonly name: string;
  readonly value: unknown;
  readonly kind: EntityKind;
  /** Whether the project is known, so that its objects can be searched. */
  readonly hasProject: boolean;
  /** Whether the server offers values for this field. */
  readonly hasChoices: boolean;
}

/** Chooses the input for a field by its name, its value and what the server offers. */
export function chooseEditInput({ name, value, kind, hasProject, hasChoices }: EditedField): EditInput {
  const reference = EDIT_REFERENCE_FIELDS[name];
  if (reference && hasProject) return { type: 'reference', ...reference };
  if (typeof value === 'boolean') return { type: 'flag' };
  if (hasChoices) return { type: 'offered' };
  const options = EDIT_FIELD_CHOICES[name];
  if (options) return { type: 'choice', options, hasStandard: name === 'recordedColor' };
  if (LONG_TEXTS.includes(name)) return { type: 'longText' };
  const limits = numberLimits(name, kind);
  if (limits) return { type: 'number', limits };
  return { type: 'text', maxLength: name.endsWith('Id') ? 36 : 500 };
}

export function isRequired(name: string, kind: EntityKind): boolean {
  // Some POPs have coordinates, but no address.
  if (name === 'address' && kind === 'Pop') return false;
  return EDIT_REQUIRED_FIELDS.includes(name);
}

/**
 * Returns the value for a typed text. An empty text becomes null, except for a project's locality, which must be a
 * text.
 */
export function readEditText(name: string, typed: string): string | null {
  return typed === '' && name !== 'locality' ? null : typed;
}

/** Whether the values can be sent: every number is readable, and no required value is missing. */
export function canSendFields(values: Readonly<Record<string, unknown>>, kind: EntityKind): boolean {
  return Object.entries(values).every(
    ([name, value]) =>
      !(value === 'invalid' && numberLimits(name, kind)) &&
      !(isRequired(name, kind) && String(value ?? '').trim() === ''),
  );
}

/** Reads a field of a record, which may contain numbers as text. */
export function readFieldValue(name: string, value: unknown, kind?: EntityKind): unknown {
  return numberLimits(name, kind) ? readStoredNumber(value) : value;
}

function numberLimits(name: string, kind?: EntityKind): DecimalLimits | undefined {
  return name === 'number' && kind === 'Evs' ? EVS_NUMBER : EDIT_NUMERIC_FIELDS[name];
}
