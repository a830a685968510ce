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

/** What somebody types of an item, whichever list it is for. */
const ReferenceValues = z.object({
  objectType: z.enum(REFERENCE_OBJECT_TYPES),
  designation: z.string(),
  rawValue: z.string(),
  source: z.string(),
  /** The confirmed fields, numbers as they are typed. */
  rows: z.array(z.object({ field: z.string(), typed: z.string() })),
  /** Designations with semicolons between them. */
  related: z.string(),
  metricScope: z.enum(['FIELD_RECORDS', 'UNIQUE_EVS_NUMBERS']),
  note: z.string(),
  /** Has to be confirmed anew with every change. */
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
  /** None for a new one. */
  readonly record: ReferenceRecord | undefined;
  /** What the list is filtered by. */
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

/** How a confirmed field is typed: none for a text. */
export function numberLimits(objectType: string, field: string) {
  const isNumber = REFERENCE_NUMERIC_FIELDS.includes(field) || (field === 'number' && objectType === 'Evs');
  return isNumber ? { ...ANY_NUMBER, inMetres: METRE_FIELDS.includes(field) } : undefined;
}

function readRow(objectType: string, { field, typed }: FieldRow): unknown {
  const limits = numberLimits(objectType, field);
  return limits ? readDecimal(typed, limits) : typed.trim() || null;
}

/** Those that no other row has. */
export function offerFields(rows: readonly FieldRow[], own?: string): readonly string[] {
  const known = own === undefined || isKnownField(own) ? REFERENCE_FIELDS : [...REFERENCE_FIELDS, own];
  return known.filter((field) => field === own || !rows.some((row) => row.field === field));
}

function isKnownField(field: string): boolean {
  return REFERENCE_FIELDS.some((known) => known === field);
}

/** The texts that "save" asks for. A decision can be taken without them. */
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
  /** The run that an issue is about. */
  readonly jobId: string | undefined;
  readonly record: ReferenceRecord | undefined;
}

/** Of the form: the body to send. Nothing is sent while a number can't be read. */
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
      ...{ ...place, jobId: record?.jobId ?? jobId, code, reason, correction, status },
      observed: readObservation(values.observed, record?.observed),
      expected: readObservation(values.expected, record?.expected),
    };
  }
  const { designation, rawValue, rows, related, source } = values;
  const normalized = rows
    .map((row) => [row.field, readRow(objectType, row)] as const)
    .filter(([, value]) => value !== null);
  return {
    ...{ ...place, objectType, designation, rawValue, source, status },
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

/** One that nobody has retyped keeps all that it says. */
function readObservation(typed: string, stored: Observation) {
  return stored && typed === formatObservation(stored) ? stored : { value: typed };
}
