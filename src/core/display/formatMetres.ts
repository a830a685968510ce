import { currentLocale } from '../../translations/currentLanguage.ts';
import { translate } from '../../translations/translate.ts';
import { formatReading, type Reading } from './decimals.ts';

/** "100,5 m": a length or the reading of a marker, as every screen and export writes it; empty without one. */
export function formatMetres(reading: Reading): string {
  const text = formatReading(reading, currentLocale());
  return text && `${text}\u00a0${translate('meterUnit')}`;
}
