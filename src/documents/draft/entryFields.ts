import type { FieldValues } from '../../core/contracts/editing.ts';
import { COLOR_CODES, EndpointType, type ImportEntryKind } from '../../core/contracts/enumerations.ts';
import { IMPORT_ENTRY_FIELDS, type ImportEntry } from '../../core/contracts/importEntries.ts';
import type { SearchedKind } from '../../core/contracts/objectSearch.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import type { DecimalLimits } from '../../core/display/decimals.ts';
import { joinKind } from '../../core/display/joinKind.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { kindOfEnd } from '../../editing/cables/kindOfEnd.ts';
import { readStoredNumber } from '../../editing/forms/readStoredNumber.ts';
import { translateFirst } from '../../translations/translate.ts';

interface ReferenceField {
  readonly kind: SearchedKind;
  /** The field with the id of the object that contains this one. */
  readonly parentField?: string;
}

const REFERENCE_FIELDS: Readonly<Record<string, ReferenceField | undefined>> = {
  schachtId: { kind: 'Schacht' },
  muffeId: { kind: 'Muffe' },
  popId: { kind: 'Pop' },
  evsId: { kind: 'Evs' },
  sourceTubeId: { kind: 'CableTube' },
  targetTubeId: { kind: 'CableTube' },
  bundleId: { kind: 'MicroductBundle' },
  cassetteId: { kind: 'EvsCassette', parentField: 'evsId' },
  positionId: { kind: 'EvsPosition', parentField: 'cassetteId' },
};

/** Maps the fields for the objects at a cable's ends to the fields with the kinds of these objects. */
const END_TYPE_FIELDS: Readonly<Record<string, string | undefined>> = {
  endAId: 'endAType',
  endBId: 'endBType',
};

const ENDS = EndpointType.options;
const CHOICES: Readonly<Record<string, readonly string[] | undefined>> = {
  recordedColor: COLOR_CODES,
  allocationKind: ['SPLICE', 'RESERVE'],
  ownerType: ['MUFFE', 'POP'],
  positionCode: ['A', 'B'],
  endAType: ENDS,
  endBType: ENDS,
};

const COUNT = { min: 1, max: 1_000_000, places: 0 };
const LENGTH = { min: 0, max: Number.MAX_SAFE_INTEGER, inMetres: true };

/** Limits by field name. The field `number` is only numeric for some kinds, so its keys also contain the kind. */
const NUMERIC_ENTRY_FIELDS: Readonly<Record<string, DecimalLimits | undefined>> = {
  latitude: { min: -90, max: 90 },
  longitude: { min: -180, max: 180 },
  'number:Evs': COUNT,
  'number:Microduct': COUNT,
  rezizCount: COUNT,
  fibersPerTube: COUNT,
  ductCount: COUNT,
  usedTubeCount: COUNT,
  diameter: { min: 0.001, max: 1000 },
  tubeNumber: COUNT,
  targetTubeNumber: COUNT,
  evsNumber: COUNT,
  cassetteNumber: { min: 1, max: 3, places: 0 },
  lengthMarkA: LENGTH,
  lengthMarkB: LENGTH,
  calculatedLength: LENGTH,
  totalCableLength: LENGTH,
};

export type EntryInput =
  | { readonly type: 'reference'; readonly kind: SearchedKind; readonly parentId?: unknown }
  | { readonly type: 'choice'; readonly options: readonly string[] }
  | { readonly type: 'number'; readonly limits: DecimalLimits }
  | { readonly type: 'longText' }
  | { readonly type: 'text'; readonly maxLength: number };

/** Returns the input for a field. Undefined for the object at a cable's end until its kind is known. */
export function chooseEntryInput(
  kind: ImportEntryKind,
  name: string,
  fields: FieldValues,
): EntryInput | undefined {
  const endType = END_TYPE_FIELDS[name];
  if (endType) {
    const { data } = EndpointType.safeParse(fields[endType]);
    return data && { type: 'reference', kind: kindOfEnd[data] };
  }
  const reference = REFERENCE_FIELDS[name];
  if (reference) {
    const { parentField } = reference;
    return {
      type: 'reference',
      kind: reference.kind,
      ...(parentField && { parentId: fields[parentField] }),
    };
  }
  const options = CHOICES[name];
  if (options) return { type: 'choice', options };
  const limits = numberLimits(kind, name);
  if (limits) return { type: 'number', limits };
  if (name === 'note' || name === 'description') return { type: 'longText' };
  return { type: 'text', maxLength: name === 'address' ? 500 : 200 };
}

function numberLimits(kind: ImportEntryKind, name: string): DecimalLimits | undefined {
  return NUMERIC_ENTRY_FIELDS[name] ?? NUMERIC_ENTRY_FIELDS[`${name}:${kind}`];
}

/** Returns the fields of a kind in the order in which forms show them. */
export function listEntryFields(kind: ImportEntryKind): readonly string[] {
  return Object.keys(IMPORT_ENTRY_FIELDS[kind]?.shape ?? {});
}

/** Returns the fields without empty ones, in a fixed order, so that equal entries can be compared as JSON. */
export function compactFields(kind: ImportEntryKind, fields: FieldValues): FieldValues {
  return Object.fromEntries(
    listEntryFields(kind).flatMap((name) => {
      const value = numberLimits(kind, name) ? readStoredNumber(fields[name]) : fields[name];
      const isEmpty = value == null || (typeof value === 'string' && value.trim() === '');
      return isEmpty ? [] : [[name, value]];
    }),
  );
}

/** Maps a field to those that are cleared when it changes, since they depend on its value. */
const emptiedBy: Readonly<Record<string, readonly string[] | undefined>> = {
  evsId: ['cassetteId', 'positionId'],
  cassetteId: ['positionId'],
  endAType: ['endAId'],
  endBType: ['endBId'],
};

export function changeField(
  kind: ImportEntryKind,
  fields: FieldValues,
  name: string,
  value: unknown,
): FieldValues {
  const emptied = (emptiedBy[name] ?? []).map((field) => [field, undefined]);
  return compactFields(kind, { ...fields, [name]: value, ...Object.fromEntries(emptied) });
}

/** Whether all fields are valid. */
export function canSendEntry(kind: ImportEntryKind, fields: FieldValues): boolean {
  return IMPORT_ENTRY_FIELDS[kind]?.safeParse(fields).success === true;
}

export function nameEntryField(name: string): string {
  return (
    translateFirst([
      `documents.references.${name}`,
      ...(REFERENCE_FIELDS[name] ? [] : [`documents.fields.${name}`]),
      `editing.fields.${name}`,
    ]) ?? name
  );
}

/** Returns the text for an option, or undefined if the option itself is shown. */
export function nameEntryChoice(field: string, value: string): string | undefined {
  return translateFirst([
    ...(field === 'recordedColor' ? [`reziz.colors.${value}`] : []),
    ...(field === 'allocationKind' ? [`recognition.allocations.${value}`] : []),
    ...(field === 'ownerType' ? [`recognition.owners.${value}`] : []),
  ]);
}

/** Returns the name of the object that an entry proposes, or a short form of the entry's id. */
export function nameEntry({ id, fields }: Pick<ImportEntry, 'id' | 'fields'>): string {
  const name = fields.number ?? fields.designation ?? fields.cableDesignation;
  return cleanLabel(name, shortenUuid(id).primary);
}

/** Returns the name of the proposed object together with its kind, unless the name already contains it. */
export function titleEntry(entry: Pick<ImportEntry, 'id' | 'fields' | 'objectType'>): string {
  const kind = translateFirst([`editing.objects.${entry.objectType}`]) ?? entry.objectType;
  return joinKind(kind, nameEntry(entry));
}
