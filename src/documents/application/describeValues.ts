import type { FieldValues } from '../../core/contracts/editing.ts';
import type { ApplicationChoice } from '../../core/contracts/importApplication.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { formatReading } from '../../core/display/decimals.ts';
import { joinKind } from '../../core/display/joinKind.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { translate, translateFirst } from '../../translations/translate.ts';
import { readMarkings } from './itemForm.ts';
import { readExisting } from './objectReference.ts';

const NONE = '—';

export function nameKind(kind: string): string {
  return translateFirst([`reference.types.${kind}`, `topology.kinds.${kind}`]) ?? kind;
}

export function nameItemField(field: string): string {
  return translateFirst([`importApplication.fields.${field}`, `reference.fields.${field}`]) ?? field;
}

/** Returns the text for a code in an item's `reasons`. */
export function nameReason(code: string): string {
  return translateFirst([`importApplication.errors.${code}`, `errors.${code}`]) ?? code;
}

/** Returns the name of an object or cable, or a dash if its fields contain no name. */
export function nameRecord(fields: FieldValues): string {
  const name = [fields.cableDesignation, fields.designation, fields.number].find(
    (value) => cleanLabel(value, '') !== '',
  );
  return cleanLabel(name, NONE);
}

/** Returns the name of an item. A splice has no name, so the tubes that it joins are listed. */
export function nameItem(fields: FieldValues, names: ReferenceNames): string {
  const name = nameRecord(fields);
  if (name !== NONE) return name;
  const nameTube = (cable: unknown, tube: unknown) =>
    cable ? [`${nameCable(String(cable), names)}${tube ? ` · ${tube}` : ''}`] : [];
  const tubes = [
    ...nameTube(fields.sourceCableKey, fields.sourceTube),
    ...nameTube(fields.targetCableKey, fields.targetTube),
  ];
  return tubes.join(' → ') || NONE;
}

function nameCable(reference: string, { choices, existing }: ReferenceNames): string {
  const choice = choices.find(({ key }) => key === reference);
  if (choice) return nameRecord(choice.fields);
  return existing[reference] ?? shortenUuid(readExisting(reference)?.id, NONE).primary;
}

/**
 * Describes an existing object that may be the same as an item. Its place or id distinguishes it from others of the
 * same name.
 */
export function nameCandidate(candidate: FieldValues & { readonly id: string }): string {
  const place = cleanLabel(candidate.ownerLabel, '') || cleanLabel(candidate.address, '');
  return `${nameRecord(candidate)} · ${place || shortenUuid(candidate.id).primary}`;
}

/** The known names of the objects that fields can refer to. */
export interface ReferenceNames {
  /** The planned objects of this import. */
  readonly choices: readonly ApplicationChoice[];
  /** Names of the existing objects that the user has chosen, by reference. */
  readonly existing: Readonly<Record<string, string>>;
}

export function nameReference(reference: string, { choices, existing }: ReferenceNames): string {
  const object = readExisting(reference);
  if (object) return joinKind(nameKind(object.kind), existing[reference] ?? shortenUuid(object.id).primary);
  const choice = choices.find(({ key }) => key === reference);
  return choice ? nameChoice(choice, choices) : translate('topology.choose');
}

export function nameChoice(
  { kind, fields }: ApplicationChoice,
  choices: readonly ApplicationChoice[],
): string {
  const schacht = choices.find(({ key }) => key === fields.schachtKey);
  const place = kind === 'Muffe' ? (fields.schachtNumber ?? schacht?.fields.number) : undefined;
  const name = joinKind(nameKind(kind), nameRecord(fields));
  const parts = [name, cleanLabel(place, ''), cleanLabel(fields.address, '')];
  return parts.filter(Boolean).join(' · ');
}

/** Internal fields of the analysis, which users can't understand. */
const hiddenFields = [
  'proposedFields',
  'printedSegments',
  'sourceConflictKeys',
  'reviewedTopology',
  'sourceSignature',
  'topologyDecisionAt',
  'preservedReview',
  'physicalEndKey',
  'distributionEndKey',
];

/** Returns the names and values of the fields that users can understand. */
export function listFacts(fields: FieldValues, names: ReferenceNames, locale: string): [string, string][] {
  return Object.entries(fields)
    .filter(([field]) => !hiddenFields.includes(field))
    .map(([field, value]) => [nameItemField(field), describeValue(field, value, names, locale)]);
}

export function describeValue(field: string, value: unknown, names: ReferenceNames, locale: string): string {
  if (value === null || value === undefined || value === '') return NONE;
  if (typeof value === 'number') return formatReading(value, locale);
  if (field === 'extraMarkings') return describeMarkings(value);
  if (typeof value === 'object') return JSON.stringify(value);
  const text = String(value);
  if (field.endsWith('Key')) return nameReference(text, names);
  if (field === 'color') return nameColor(text);
  return shortenUuid(text).primary;
}

function describeMarkings(value: unknown): string {
  const ducts = Object.entries(readMarkings(value));
  return ducts.map(([duct, { color, identifier }]) => `${duct} ${nameColor(color)} ${identifier}`).join(', ');
}

function nameColor(code: string): string {
  return translateFirst([`reziz.colors.${code}`]) ?? code;
}
