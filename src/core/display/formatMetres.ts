import { currentLocale } from '../../translations/currentLanguage.ts';
import { translate } from '../../translations/translate.ts';
import { formatReading, type Reading } from './decimals.ts';

/** Formats a length or the reading of a marker: "100,5 m". Returns an empty string if there is none. */
export function formatMetres(reading: Reading): string {
  const text = formatReading(reading, currentLocale());
  return text && `${text}\u00a0${translate('meterUnit')}`;
}
