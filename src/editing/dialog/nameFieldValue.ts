/*
 * Turns the fields, values and changes of a record into text for users. A value is first read by
 * its field and then handled by its type: lists and objects are taken apart, and their parts go
 * through `nameFieldValue` again until a simple value is left. `listDifferences` finds the changed
 * fields without wording them; `describeDifference` then words one with the names from the caller.
 */
import type { EditedRow, ObjectEditInfo } from '../../core/contracts/editing.ts';
import { formatReading } from '../../core/display/decimals.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { translate, translateFirst } from '../../translations/translate.ts';
import { EDIT_FIELD_CHOICES, readFieldValue } from './editFields.ts';
import { formatFieldValue } from './formatFieldValue.ts';

/** The data from which the values of an object get their names. */
export interface ValueNames {
  readonly row: EditedRow;
  readonly choices: ObjectEditInfo['choices'];
  /** Names of the objects chosen in the form, by id. */
  readonly labels: Readonly<Record<string, string>>;
  readonly locale: string;
}

export function nameField(name: string): string {
  return translateFirst([`editing.fields.${name}`, `auditFields.${name}`]) ?? name;
}

/** Formats a value for users, who must never see a code, a complete record id or JSON. */
export function nameFieldValue(field: string, stored: unknown, names: ValueNames): string {
  // Numbers stored as text must be read first, or '52.501230' would be treated as a name instead
  // of being shown as 52,50123. No kind is passed, so the special rule for the `number` of an Evs
  // doesn't apply.
  const value = readFieldValue(field, stored);
  if (field === 'recordedColor' || field === 'color') {
    // Without a recorded colour, the row's own colour applies.
    const color = value ?? names.row.color;
    return translateFirst([`reziz.colors.${String(color)}`]) ?? formatFieldValue(color);
  }
  if (typeof value === 'boolean') return translate(value ? 'yes' : 'no');
  if (typeof value === 'number') return formatReading(value, names.locale);
  if (typeof value === 'string') return nameText(field, value, names);
  if (Array.isArray(value))
    return joinParts(
      value.map((part) => nameFieldValue(field, part, names)),
      ', ',
    );
  if (typeof value !== 'object' || value === null) return formatFieldValue(value);
  // Each member is named by its own key, so the colour of a marking reaches the colour branch: RED
  // with 'Ring 13' becomes 'Rot · Ring 13'.
  const members = Object.entries(value).map(([name, member]) => nameFieldValue(name, member, names));
  return joinParts(members, ' · ');
}

function nameText(field: string, text: string, { choices, labels }: ValueNames): string {
  const label = labels[text] ?? choices[field]?.find(({ id }) => id === text)?.label;
  if (label !== undefined) return label;
  const isCode = EDIT_FIELD_CHOICES[field]?.includes(text);
  const code = isCode ? translateFirst([`editing.values.${text}`]) : undefined;
  // A record without a known name is shown by its shortened id.
  return code ?? shortenUuid(text.replace(/^INTERNAL-/, ''), '—').primary;
}

/**
 * An empty list or object joins to an empty text and is shown as a dash.
 */
function joinParts(parts: readonly string[], separator: string): string {
  return parts.join(separator) || formatFieldValue(undefined);
}

export interface FieldDifference {
  readonly field: string;
  readonly before: unknown;
  readonly after: unknown;
}

/** Lists the changed fields, except those that every write changes. */
export function listDifferences(
  before: Readonly<Record<string, unknown>>,
  after: Readonly<Record<string, unknown>>,
  fields: readonly string[] = Object.keys(after),
): readonly FieldDifference[] {
  // By default only the keys of `after` are compared, so a field found only in `before` is missed
  // unless the caller lists it. Both sides are read and then compared as text: null equals a
  // missing value, and objects with another order of keys differ.
  return fields
    .filter((field) => field !== 'updatedAt' && field !== 'version')
    .map((field) => ({
      field,
      before: readFieldValue(field, before[field]),
      after: readFieldValue(field, after[field]),
    }))
    .filter((line) => formatFieldValue(line.before) !== formatFieldValue(line.after));
}

export function describeDifference({ field, before, after }: FieldDifference, names: ValueNames): string {
  return `${nameFieldValue(field, before, names)} → ${nameFieldValue(field, after, names)}`;
}
