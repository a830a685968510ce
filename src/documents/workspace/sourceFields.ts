import { formatReading } from '../../core/display/decimals.ts';
import { nameFieldCode } from '../../core/display/nameFieldCode.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { translate, translateFirst } from '../../translations/translate.ts';

/** Names a field of an object that was found in a document. `firstPlace` is where its text is looked up first. */
export function nameSourceField(name: string, fallback = name, firstPlace = 'documents.fields'): string {
  const places = [firstPlace, 'documents.fields', 'topology.fields', 'editing.fields', 'reference.fields'];
  return translateFirst(places.map((place) => `${place}.${name}`)) ?? fallback;
}

/**
 * Formats the value of such a field, from a document or from the project. Lists and objects describe a
 * relationship, which is shown as a single word.
 */
export function formatSourceValue(name: string, value: unknown, locale: string): string {
  if (value === null || value === undefined || value === '') return '—';
  if (typeof value === 'number') return formatReading(value, locale);
  if (typeof value === 'boolean') return translate(value ? 'yes' : 'no');
  if (typeof value !== 'string') return translate('recognition.relationship');
  return nameFieldCode(name, value) ?? shortenUuid(value).primary;
}
