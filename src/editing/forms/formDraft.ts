import type { Version } from '../../core/contracts/fields.ts';
import { isSameInput } from './isSameInput.ts';

/** The stored state of the record that a form edits. */
export interface RecordState<Values> {
  readonly values: Values;
  /** 'none' if the record has no version; undefined if the record doesn't exist yet. */
  readonly version: Version | 'none' | undefined;
  /** Identifies the place to which the record belongs, if the office can move it. */
  readonly place?: string | undefined;
}

/** What the user has changed in a form, with the record on which the changes are based. */
export interface FormDraft<Values> {
  /** The record on which the input is based. */
  readonly base: RecordState<Values>;
  readonly typed: Partial<Values>;
  /**
   * Values that the form has tried to save. They may be stored despite an error, since only the answer may be lost.
   */
  readonly sent: readonly Partial<Values>[];
  /**
   * Whether the user has typed since the last save or reload. Until then, the draft accepts any change of the
   * record.
   */
  readonly isTouched: boolean;
}

export type MaybeDraft<Values> = FormDraft<Values> | undefined;

/**
 * Bases the draft on the current record, unless a colleague has changed the values or moved the record. The draft then
 * keeps its old base, so that the server or the form refuses it. Returns undefined if the record already contains the
 * input.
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

/**
 * Returns the draft for the time between a save and the next fetch of the record: the saved values, with the
 * version after that of `base`. Undefined if the record has no version.
 */
export function beginAfterSave<Values extends object>(
  values: Values,
  base: RecordState<Values>,
): MaybeDraft<Values> {
  if (typeof base.version !== 'number') return undefined;
  return { base: { ...base, values, version: base.version + 1 }, typed: {}, sent: [], isTouched: false };
}

/**
 * Returns the current record with the fields that the user has changed. If one of the `inseparable` fields is among
 * them, the form's values of all `inseparable` fields are kept.
 */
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

/** Keeps the input and bases it on the current record, whatever a colleague has changed there. */
export function acceptRecord<Values extends object>(draft: MaybeDraft<Values>): MaybeDraft<Values> {
  return draft && { ...draft, isTouched: false };
}

/** Empties the secret fields of a draft that is kept after its form was closed. */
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

/** Returns the fields that have changed; undefined if there are none. */
export function differenceOf<Values extends object>(
  now: Values,
  before: Values,
): Partial<Values> | undefined {
  const changed: Partial<Values> = {};
  for (const name of keysOf(now)) if (!isSameInput(now[name], before[name])) changed[name] = now[name];
  return keysOf(changed as Values).length > 0 ? changed : undefined;
}

/** Whether the draft contains input that isn't saved. */
export function hasInput<Values extends object>(draft: MaybeDraft<Values>): boolean {
  return draft !== undefined && !contains(draft.base.values, draft.typed);
}

/** Whether a colleague has changed the values or moved the record since the user began to type. */
export function isOutdated<Values extends object>(
  draft: MaybeDraft<Values>,
  record: RecordState<Values>,
): boolean {
  if (!draft || isOlder(record, draft.base)) return false;
  return isMoved(draft, record) || (draft.isTouched && !isOwnState(draft, record));
}

/** Whether the record now belongs to another place than the input. Its version may still be the same. */
export function isMoved<Values extends object>(
  draft: MaybeDraft<Values>,
  record: RecordState<Values>,
): boolean {
  return hasInput(draft) && draft?.base.place !== record.place;
}

/**
 * Whether the record was fetched before the user's own write was stored. A record that contains the saved values
 * counts as current, whatever its version, since not every save increments it.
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
  // Nobody else can change a record that doesn't exist yet. Only the form's initial values can be new.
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
