import { formatReading } from '../../core/display/decimals.ts';
import { nameFieldCode } from '../../core/display/nameFieldCode.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { translate, translateFirst } from '../../translations/translate.ts';

/** What a document says of an object, by the name that people know. */
export function nameSourceField(name: string, fallback = name, firstPlace = 'documents.fields'): string {
  const places = [firstPlace, 'documents.fields', 'topology.fields', 'editing.fields', 'reference.fields'];
  return translateFirst(places.map((place) => `${place}.${name}`)) ?? fallback;
}

/** A value of such a field; what isn't a plain value tells of a relationship. */
export function formatSourceValue(name: string, value: unknown, locale: string): string {
  if (value === null || value === undefined || value === '') return '—';
  if (typeof value === 'number') return formatReading(value, locale);
  if (typeof value === 'boolean') return translate(value ? 'yes' : 'no');
  if (typeof value !== 'string') return translate('recognition.relationship');
  return nameFieldCode(name, value) ?? shortenUuid(value).primary;
}
