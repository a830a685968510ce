/*
 * Measures how well a recognition run agrees with the data that users confirmed for the same
 * document. Confirmed references and the run's entries are both turned into readings with the same
 * field names and a comparable identity. rateType then pairs them for each object type and reports
 * matches, conflicts, missing and surplus objects, from which countItems derives the metrics.
 * rateRecognition selects the data beforehand and combines the results into one status afterwards.
 */
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ImportEntryKind } from '../../src/core/contracts/enumerations.ts';
import {
  type QualityReport,
  REFERENCE_FIELDS,
  REFERENCE_OBJECT_TYPES,
  type ReferenceObjectType,
  type ReferenceRecord,
} from '../../src/core/contracts/referenceData.ts';
import { found } from '../Refusal.ts';
import type { AnalysisRecord, EntryRecord, ReferenceDataRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { entriesOf } from './analysisView.ts';
import { identityKey, isIdentified, isSameName } from './isSameObject.ts';
import { isWithin } from './isWithin.ts';
import { nameReferences } from './knownObjects.ts';

type Place = ReferenceRecord['region'];
type Item = QualityReport['items'][number];

/** An object that was read on a page, either by a user or by a recognition run. */
interface Reading {
  /**
   * Apart from the import kinds, this can be SpliceReserve, which readEntry derives from a
   * splice's allocation.
   */
  readonly objectType: ReferenceObjectType;
  /**
   * Uses the field names of reference data, such as `sourceTube`, not those of import entries.
   */
  readonly normalized: FieldValues;
  readonly region: Place;
  /** The same for all readings of an object. Null if the values don't identify it. */
  readonly identity: string | null;
}

/**
 * Null means no restriction. If both are set, a reading has to meet both.
 */
interface Filter {
  readonly objectType: string | null;
  readonly pageNumber: number | null;
}

/**
 * Compares the results of a run with what users have confirmed on the pages. Confirmed objects always count. Other
 * results count as wrong only in areas that a user has confirmed to be recorded completely.
 */
export function rateRecognition(
  project: ProjectRecord,
  run: AnalysisRecord,
  { objectType, pageNumber }: Filter,
): Omit<QualityReport, 'total'> {
  // Applies to confirmed marks and found readings alike, so that both sides are cut to the same
  // selection.
  const isAsked = (reading: { objectType?: string | null | undefined; region: Place }) =>
    (objectType === null || reading.objectType === objectType) &&
    (pageNumber === null || reading.region.pageNumber === pageNumber);
  const confirmed = [...project.referenceData.values()].filter(
    (mark) => mark.documentId === run.documentId && mark.status === 'CONFIRMED' && isAsked(mark),
  );
  // Coverage marks say which areas were recorded completely, and records say which objects are
  // there.
  const coverage = confirmed.filter(({ list }) => list === 'coverage');
  const references = confirmed.filter(({ list }) => list === 'records');
  // Within this function, the name hides the imported `found`, which readEntry uses.
  const found = entriesOf(project, run)
    .flatMap((entry) => readEntry(project, entry))
    .filter(isAsked);

  // Types without any confirmed mark are left out, even if the run found such objects, because
  // there is nothing to compare them with.
  const rated = REFERENCE_OBJECT_TYPES.filter((type) =>
    confirmed.some((mark) => mark.objectType === type),
  ).map((type) => {
    const isOfType = (one: { objectType?: string | null | undefined }) => one.objectType === type;
    return rateType(type, references.filter(isOfType), found.filter(isOfType), coverage.filter(isOfType));
  });
  // The comparison function is needed because the default order is that of strings, with page 10
  // before page 2.
  const checkedPages = [...new Set(coverage.map(({ region }) => region.pageNumber))].sort((a, b) => a - b);
  const { pages } = project.documents.get(run.documentId) ?? { pages: [] };
  // Every page needs a coverage mark. With a filter for page 2 of a document with 5 pages, at most
  // one page is checked, so the status is PARTIALLY_VALIDATED at best.
  const isWhole =
    checkedPages.length === pages.length && rated.every(({ result }) => result.status === 'VALIDATED');
  return {
    status: rated.length === 0 ? 'NOT_VALIDATED' : isWhole ? 'VALIDATED' : 'PARTIALLY_VALIDATED',
    checkedPages,
    confirmedCount: references.length,
    results: rated.map(({ result }) => result),
    items: rated.flatMap(({ items }) => items),
  };
}

function rateType(
  objectType: ReferenceObjectType,
  references: readonly ReferenceDataRecord[],
  found: readonly Reading[],
  coverage: readonly ReferenceDataRecord[],
) {
  // One coverage mark with this scope switches the whole type to counting distinct numbers, on
  // both sides of the comparison.
  const countsNumbers = coverage.some(({ metricScope }) => metricScope === 'UNIQUE_EVS_NUMBERS');
  const simplify = countsNumbers ? listNumbers : (readings: readonly Reading[]) => readings;
  const expected = simplify(references.map((reference) => readReference(objectType, reference)));
  // Each found reading can serve only one reference. With A expected twice and A and B found, the
  // first A matches, the second is a false negative, and B remains for the check of covered areas.
  const rest = new Set(simplify(found));
  const items = expected.map((reference): Item => {
    // Readings without an identity never pair up, as two nulls would otherwise count as the same
    // object.
    const alike = [...rest].filter(({ identity }) => identity !== null && identity === reference.identity);
    // An exact candidate is preferred to the first one, which could turn a match into a conflict
    // if several readings share an identity.
    const exact = alike.find((candidate) => holds(candidate, reference));
    const candidate = exact ?? alike[0];
    if (!candidate) return { kind: 'FALSE_NEGATIVE', objectType, reference: show(reference) };
    rest.delete(candidate);
    const kind = exact ? 'MATCH' : 'CONFLICT';
    return { kind, objectType, reference: show(reference), candidate: show(candidate) };
  });
  // What is left is wrong only inside a covered area of the same page. Elsewhere the user may
  // simply not have recorded the object, so it isn't reported.
  for (const candidate of rest) {
    const isCovered = coverage.some(
      ({ region }) => region.pageNumber === candidate.region.pageNumber && isWithin(candidate.region, region),
    );
    if (isCovered) items.push({ kind: 'FALSE_POSITIVE', objectType, candidate: show(candidate) });
  }
  return { items, result: { objectType, ...countItems(items, coverage.length > 0) } };
}

/** A conflict counts twice: the found value is wrong, and the expected one is missing. */
function countItems(items: readonly Item[], isCovered: boolean) {
  // With 8 matches, 1 conflict, 1 false positive and 1 false negative, `tp` is 8 and `fp` and `fn`
  // are 2 each. Precision and recall are 8 / 10, and `f1` is 16 / 20, all 0.8.
  const count = (...kinds: Item['kind'][]) => items.filter(({ kind }) => kinds.includes(kind)).length;
  const tp = count('MATCH');
  const fp = count('FALSE_POSITIVE', 'CONFLICT');
  const fn = count('FALSE_NEGATIVE', 'CONFLICT');
  // Without coverage, surplus results go unnoticed, so a precision would look too good. It stays
  // null, and so does `f1`.
  const precision = isCovered ? share(tp, tp + fp) : null;
  const recall = share(tp, tp + fn);
  const isRated = precision !== null && recall !== null;
  return {
    status: isCovered ? ('VALIDATED' as const) : ('PARTIALLY_VALIDATED' as const),
    ...{ tp, fp, fn, precision, recall },
    f1: isRated ? share(2 * tp, 2 * tp + fp + fn) : null,
  };
}

/**
 * Null stands for "nothing to rate", where a division by zero would give NaN.
 */
function share(part: number, whole: number): number | null {
  return whole === 0 ? null : part / whole;
}

function readReference(objectType: ReferenceObjectType, reference: ReferenceDataRecord): Reading {
  const { region, designation = '' } = reference;
  const normalized = reference.normalized ?? {};
  // Kinds are named by different fields, so the designation is offered under all three. Normalized
  // values override it. These names serve only the identity and aren't among the values that holds
  // compares.
  const names = { number: designation, designation, cableDesignation: designation };
  return { objectType, normalized, region, identity: identify(objectType, { ...names, ...normalized }) };
}

/** Uses the values that the run has read, not those that users have edited since. */
function readEntry(project: ProjectRecord, entry: EntryRecord): Reading[] {
  const fields = nameReferences(project, entry.foundFields ?? entry.fields);
  // Reserved splices are a type of their own in reference data, although they are imported as
  // SpliceAssignment.
  const isReserve = entry.objectType === 'SpliceAssignment' && fields.allocationKind === 'RESERVE';
  const objectType = isReserve ? 'SpliceReserve' : entry.objectType;
  // Fields are renamed before the selection below, which knows only the names of reference data.
  const told = Object.entries(fields).map(([field, value]) => [referenceNames[field] ?? field, value]);
  const known: readonly unknown[] = REFERENCE_FIELDS;
  const normalized: FieldValues = Object.fromEntries(told.filter(([field]) => known.includes(field)));
  const identity = identify(objectType, normalized);
  // Only the first region counts as the place of an entry. An entry without regions yields no
  // reading and therefore takes no part in the rating.
  return entry.regionIds.slice(0, 1).map((id) => {
    const { pageNumber, x, y, width, height } = found(project.regions.get(id));
    return { objectType, normalized, identity, region: { pageNumber, x, y, width, height } };
  });
}

/** Fields that have a different name in reference data than in import entries. */
const referenceNames: Readonly<Record<string, string | undefined>> = {
  tubeNumber: 'sourceTube',
  targetTubeNumber: 'targetTube',
  positionCode: 'position',
};
/**
 * The reverse direction, for example from `sourceTube` back to `tubeNumber`.
 */
const entryNames = Object.fromEntries(Object.entries(referenceNames).map(([entry, name]) => [name, entry]));

/**
 * Both splice types lead to the same import kind, so they are identified by the same rules. A type
 * that isn't listed has no identity.
 */
const entryKinds: Partial<Readonly<Record<ReferenceObjectType, ImportEntryKind>>> = {
  Schacht: 'Schacht',
  Muffe: 'Muffe',
  Kvz: 'Kvz',
  Pop: 'Pop',
  Evs: 'Evs',
  CableConnection: 'CableConnection',
  MicroductBundle: 'MicroductBundle',
  Microduct: 'Microduct',
  SpliceAssignment: 'SpliceAssignment',
  SpliceReserve: 'SpliceAssignment',
};

function identify(objectType: ReferenceObjectType, values: FieldValues): string | null {
  const kind = entryKinds[objectType];
  // The identity functions work with import entries, so the fields get their entry names back
  // first.
  const fields = Object.fromEntries(
    Object.entries(values).map(([field, value]) => [entryNames[field] ?? field, value]),
  );
  return kind && isIdentified(kind, fields) ? identityKey(kind, fields) : null;
}

/** Each number counts once, no matter how often it is mentioned, and all other values are ignored. */
function listNumbers(readings: readonly Reading[]): Reading[] {
  // For a repeated identity, a Map keeps the last reading: a number mentioned on pages 1, 2 and 3
  // remains once, with the region on page 3. Readings without an identity share the key null, so
  // at most one of them remains.
  const byIdentity = new Map(readings.map((reading) => [reading.identity, reading]));
  return [...byIdentity.values()].map((reading) => ({
    ...reading,
    normalized: { number: reading.normalized.number },
  }));
}

/** Whether a result contains all values of the reference. */
function holds(candidate: Reading, { normalized }: Reading): boolean {
  // Only the reference's fields are compared, so additional found values do no harm: a found
  // number and address satisfy a reference that has just the number.
  return Object.entries(normalized).every(([field, value]) => isSameName(candidate.normalized[field], value));
}

/**
 * Leaves the identity out of the report, since it only serves the pairing.
 */
function show({ normalized, region }: Reading) {
  return { normalized, region };
}
