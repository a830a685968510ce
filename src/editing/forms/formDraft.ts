import type { Version } from '../../core/contracts/fields.ts';
import { isSameInput } from './isSameInput.ts';

/** What a form is about, as it is stored. */
export interface RecordState<Values> {
  readonly values: Values;
  /** Some records have none; what isn't there yet doesn't even have that. */
  readonly version: Version | 'none' | undefined;
}

/** What a form holds beyond the record. */
export interface FormDraft<Values> {
  /** The record that the input changes. */
  readonly base: RecordState<Values>;
  readonly typed: Partial<Values>;
  /** What was tried to save. It may be stored all the same: its answer got lost. */
  readonly sent: readonly Partial<Values>[];
  /** Until somebody types, it goes on from whatever the record becomes. */
  readonly isTouched: boolean;
}

export type MaybeDraft<Values> = FormDraft<Values> | undefined;

/**
 * The draft beside the record as it is now. It goes on from the newer version as long as nobody else has changed its
 * values; over a colleague's change it stays with the version that it began with, and the server refuses it.
 */
export function followRecord<Values extends object>(
  draft: MaybeDraft<Values>,
  record: RecordState<Values>,
): MaybeDraft<Values> {
  if (!draft || isOlder(record, draft.base) || isOutdated(draft, record)) return draft;
  if (contains(record.values, draft.typed)) return undefined;
  const isBase = record.version === draft.base.version && contains(record.values, draft.base.values);
  return isBase ? draft : { ...draft, base: record };
}

export function changeDraft<Values extends object>(
  draft: MaybeDraft<Values>,
  record: RecordState<Values>,
  change: Partial<Values>,
): FormDraft<Values> {
  const { base, typed, sent } = draft ?? { base: record, typed: {}, sent: [] };
  return { base, typed: { ...typed, ...change }, sent, isTouched: true };
}

export function markAsSent<Values extends object>(
  draft: MaybeDraft<Values>,
  values: Values,
): MaybeDraft<Values> {
  return draft && { ...draft, sent: [...draft.sent, values] };
}

/** Once the form has saved the values over `version`: the record with them, until it has been read anew. */
export function beginAfterSave<Values extends object>(
  values: Values,
  version: RecordState<Values>['version'],
): MaybeDraft<Values> {
  if (typeof version !== 'number') return undefined;
  return { base: { values, version: version + 1 }, typed: {}, sent: [], isTouched: false };
}

/** The record as it is now, with the fields that somebody has changed himself, and those that can't be parted from them. */
export function takeRecord<Values extends object>(
  draft: MaybeDraft<Values>,
  record: RecordState<Values>,
  inseparable: readonly (keyof Values)[] = [],
): MaybeDraft<Values> {
  if (!draft) return undefined;
  const now = { ...draft.base.values, ...draft.typed };
  const typed: Partial<Values> = differenceOf(now, draft.base.values) ?? {};
  if (inseparable.some((name) => name in typed)) for (const name of inseparable) typed[name] = now[name];
  return followRecord({ base: record, typed, sent: [], isTouched: false }, record);
}

/** Goes on from the version that a write of one's own has led to. */
export function moveDraftOn<Values extends object>(
  draft: MaybeDraft<Values>,
  sent: Version,
): MaybeDraft<Values> {
  if (draft?.base.version !== sent) return draft;
  return { ...draft, base: { ...draft.base, version: sent + 1 } };
}

/** The same input over whatever the record has become. */
export function acceptRecord<Values extends object>(draft: MaybeDraft<Values>): MaybeDraft<Values> {
  return draft && { ...draft, isTouched: false };
}

/** As it may be kept once its form is gone. */
export function withoutSecrets<Values extends object>(
  draft: MaybeDraft<Values>,
  secrets: readonly (keyof Values)[],
): MaybeDraft<Values> {
  const empty = <Fields extends Partial<Values>>(fields: Fields): Fields => {
    const known = secrets.filter((name) => name in fields);
    return { ...fields, ...Object.fromEntries(known.map((name) => [name, ''])) };
  };
  if (!draft) return undefined;
  const base = { ...draft.base, values: empty(draft.base.values) };
  return { ...draft, base, typed: empty(draft.typed), sent: draft.sent.map(empty) };
}

/** The fields that hold something else by now, if any do. */
export function differenceOf<Values extends object>(
  now: Values,
  before: Values,
): Partial<Values> | undefined {
  const changed: Partial<Values> = {};
  for (const name of keysOf(now)) if (!isSameInput(now[name], before[name])) changed[name] = now[name];
  return keysOf(changed as Values).length > 0 ? changed : undefined;
}

/** Whether it would be lost with the form. */
export function hasInput<Values extends object>(draft: MaybeDraft<Values>): boolean {
  return draft !== undefined && !contains(draft.base.values, draft.typed);
}

/** Whether a colleague has changed the values since somebody began to type. */
export function isOutdated<Values extends object>(
  draft: MaybeDraft<Values>,
  record: RecordState<Values>,
): boolean {
  return draft?.isTouched === true && !isOlder(record, draft.base) && !isOwnState(draft, record);
}

/**
 * A read that began before the own write shows what was before it. One with the saved values is as good as new: not every
 * save raises the version.
 */
function isOlder<Values extends object>(record: RecordState<Values>, base: RecordState<Values>): boolean {
  return (
    typeof record.version === 'number' &&
    typeof base.version === 'number' &&
    record.version < base.version &&
    !contains(record.values, base.values)
  );
}

function isOwnState<Values extends object>(
  { base, sent }: FormDraft<Values>,
  record: RecordState<Values>,
): boolean {
  // What isn't there yet can't have been changed: other first values are the form's own.
  if (record.version === undefined) return true;
  if (record.version !== 'none' && record.version === base.version) return true;
  const known = [base.values, ...sent];
  return keysOf(record.values).every((name) =>
    known.some((values) => name in values && isSameInput(values[name], record.values[name])),
  );
}

function contains<Values extends object>(values: Values, part: Partial<Values>): boolean {
  return keysOf(part).every((name) => isSameInput(values[name], part[name]));
}

function keysOf<Values extends object>(values: Values): (keyof Values)[] {
  return Object.keys(values) as (keyof Values)[];
}
