import { COLOR_CODES, type EntityKind, type PlanCableRole } from '../../core/contracts/enumerations.ts';
import type { SearchedKind } from '../../core/contracts/objectSearch.ts';
import type { DecimalLimits } from '../../core/display/decimals.ts';
import { MARKER_LIMITS } from '../cables/cableEnds.ts';
import { cableFormNumbers } from '../cables/cableForm.ts';
import { readStoredNumber } from '../forms/readStoredNumber.ts';

interface ReferenceField {
  readonly kind: SearchedKind;
  /** Only what the plan works with can be chosen. */
  readonly isOfPlan?: boolean;
  readonly role?: PlanCableRole;
  /** The field that names what the object belongs to. */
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
  /** Whether other objects can be searched. */
  readonly hasProject: boolean;
  /** Whether the server offers values of its own. */
  readonly hasChoices: boolean;
}

/** Which input a field gets, from nothing but its name, its value and what the server offers. */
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
  // Some POPs are known only by their place on the map.
  if (name === 'address' && kind === 'Pop') return false;
  return EDIT_REQUIRED_FIELDS.includes(name);
}

/** What an emptied text comes to. A project without a place still has its text. */
export function readEditText(name: string, typed: string): string | null {
  return typed === '' && name !== 'locality' ? null : typed;
}

/** Whether all of it can be sent: no number that can't be read, nothing missing that has to be there. */
export function canSendFields(values: Readonly<Record<string, unknown>>, kind: EntityKind): boolean {
  return Object.entries(values).every(
    ([name, value]) =>
      !(value === 'invalid' && numberLimits(name, kind)) &&
      !(isRequired(name, kind) && String(value ?? '').trim() === ''),
  );
}

/** A value of a record, whose numbers may have come as text. */
export function readFieldValue(name: string, value: unknown, kind?: EntityKind): unknown {
  return numberLimits(name, kind) ? readStoredNumber(value) : value;
}

function numberLimits(name: string, kind?: EntityKind): DecimalLimits | undefined {
  return name === 'number' && kind === 'Evs' ? EVS_NUMBER : EDIT_NUMERIC_FIELDS[name];
}
