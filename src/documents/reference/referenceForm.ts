import { z } from 'zod';
import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import { Version } from '../../core/contracts/fields.ts';
import {
  REFERENCE_FIELDS,
  REFERENCE_INPUTS,
  REFERENCE_NUMERIC_FIELDS,
  REFERENCE_OBJECT_TYPES,
  type ReferenceInput,
  type ReferenceList,
  type ReferenceRecord,
} from '../../core/contracts/referenceData.ts';
import { formatReading, readDecimal } from '../../core/display/decimals.ts';
import { translate } from '../../translations/translate.ts';
import type { PlacedRectangle } from '../viewer/PageRegion.ts';

/** The form's values. The same form is used for the items of all three lists. */
const ReferenceValues = z.object({
  objectType: z.enum(REFERENCE_OBJECT_TYPES),
  designation: z.string(),
  rawValue: z.string(),
  source: z.string(),
  /** The confirmed fields. Numbers are kept as typed. */
  rows: z.array(z.object({ field: z.string(), typed: z.string() })),
  /** Names of related objects, separated by semicolons. */
  related: z.string(),
  metricScope: z.enum(['FIELD_RECORDS', 'UNIQUE_EVS_NUMBERS']),
  note: z.string(),
  /** Whether all objects in the area are recorded. The user has to confirm this again with every change. */
  isExhaustive: z.boolean(),
  code: z.string(),
  observed: z.string(),
  expected: z.string(),
  reason: z.string(),
  correction: z.string(),
  status: z.string(),
});
export type ReferenceValues = z.infer<typeof ReferenceValues>;
export type FieldRow = ReferenceValues['rows'][number];

interface Beginning {
  readonly list: ReferenceList;
  /** Undefined for a new item. */
  readonly record: ReferenceRecord | undefined;
  /** The type that the list is filtered by. Empty if it shows all types. */
  readonly objectType: string;
  readonly locale: string;
}

export function beginReference({ list, record, objectType, locale }: Beginning): ReferenceValues {
  const normalized = Object.entries(record?.normalized ?? { number: '' });
  return {
    objectType: record?.objectType ?? REFERENCE_OBJECT_TYPES.find((type) => type === objectType) ?? 'Schacht',
    designation: record?.designation ?? '',
    rawValue: record?.rawValue ?? '',
    source: record?.source ?? (record ? '' : translate('reference.visualSource')),
    rows: normalized.map(([field, value]) => ({
      field,
      typed: typeof value === 'number' ? formatReading(value, locale) : String(value ?? ''),
    })),
    related: record?.related?.join('; ') ?? '',
    metricScope: record?.metricScope ?? 'FIELD_RECORDS',
    note: record?.note ?? '',
    isExhaustive: false,
    code: record?.code ?? 'WRONG_MUFFE_OWNER',
    observed: formatObservation(record?.observed),
    expected: formatObservation(record?.expected),
    reason: record?.reason ?? '',
    correction: record?.correction ?? '',
    status: record?.status ?? (list === 'issues' ? 'OPEN' : 'DRAFT'),
  };
}

const ANY_NUMBER = { min: 0, max: Number.MAX_SAFE_INTEGER };
const METRE_FIELDS = ['lengthMarkA', 'lengthMarkB', 'totalCableLength'];

/** Returns the limits of a numeric field. Undefined if the field contains text. */
export function numberLimits(objectType: string, field: string) {
  const isNumber = REFERENCE_NUMERIC_FIELDS.includes(field) || (field === 'number' && objectType === 'Evs');
  return isNumber ? { ...ANY_NUMBER, inMetres: METRE_FIELDS.includes(field) } : undefined;
}

function readRow(objectType: string, { field, typed }: FieldRow): unknown {
  const limits = numberLimits(objectType, field);
  return limits ? readDecimal(typed, limits) : typed.trim() || null;
}

/** Returns the fields that a row can choose: those that no other row contains, and its own. */
export function offerFields(rows: readonly FieldRow[], own?: string): readonly string[] {
  const known = own === undefined || isKnownField(own) ? REFERENCE_FIELDS : [...REFERENCE_FIELDS, own];
  return known.filter((field) => field === own || !rows.some((row) => row.field === field));
}

function isKnownField(field: string): boolean {
  return REFERENCE_FIELDS.some((known) => known === field);
}

/** Texts that are required to save an item. A record can be confirmed or rejected without them. */
const requiredTexts = {
  records: ['designation', 'rawValue', 'source'],
  coverage: ['note'],
  issues: ['observed', 'expected', 'reason', 'correction'],
} as const satisfies Record<ReferenceList, readonly (keyof ReferenceValues)[]>;

export function isReferenceComplete(
  list: ReferenceList,
  values: Pick<ReferenceValues, (typeof requiredTexts)[ReferenceList][number]>,
): boolean {
  return requiredTexts[list].every((name) => values[name].trim() !== '');
}

interface Place {
  readonly list: ReferenceList;
  readonly region: PlacedRectangle;
  /** The analysis that an issue is about. */
  readonly jobId: string | undefined;
  readonly record: ReferenceRecord | undefined;
}

/** Converts the form's values to the body of the request. They are invalid as long as a number is malformed. */
export function referenceContract(place: Place): z.ZodType<ReferenceInput, unknown> {
  return ReferenceValues.extend({ version: Version.optional() })
    .refine(({ objectType, rows }) => rows.every((row) => readRow(objectType, row) !== 'invalid'))
    .transform(({ version, ...values }): unknown => ({
      ...buildReferenceBody(place, values),
      ...(version !== undefined && { version }),
    }))
    .pipe(REFERENCE_INPUTS[place.list]);
}

function buildReferenceBody({ list, region, jobId, record }: Place, values: ReferenceValues) {
  const { pageNumber, x, y, width, height } = region;
  const place = { region: { pageNumber, x, y, width, height } };
  const { objectType, status } = values;
  if (list === 'coverage') {
    const { metricScope, note, isExhaustive } = values;
    return { ...place, objectType, metricScope, note, status: isExhaustive ? 'CONFIRMED' : 'DRAFT' };
  }
  if (list === 'issues') {
    const { code, reason, correction } = values;
    return {
      ...place,
      jobId: record?.jobId ?? jobId,
      code,
      reason,
      correction,
      status,
      observed: readObservation(values.observed, record?.observed),
      expected: readObservation(values.expected, record?.expected),
    };
  }
  const { designation, rawValue, rows, related, source } = values;
  const normalized = rows
    .map((row) => [row.field, readRow(objectType, row)] as const)
    .filter(([, value]) => value !== null);
  return {
    ...place,
    objectType,
    designation,
    rawValue,
    source,
    status,
    normalized: Object.fromEntries(normalized),
    related: related
      .split(';')
      .map((part) => part.trim())
      .filter((part) => part !== ''),
  };
}

type Observation = ReferenceRecord['observed'];

export function formatObservation(observation: Observation): string {
  if (!observation) return '';
  const { value } = observation;
  return value === undefined || typeof value === 'object' ? canonicalJson(observation) : String(value);
}

/** Keeps the stored observation if its text hasn't been changed, since it can contain more than its text shows. */
function readObservation(typed: string, stored: Observation) {
  return stored && typed === formatObservation(stored) ? stored : { value: typed };
}
