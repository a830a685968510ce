import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { currentLocale } from '../../translations/currentLanguage.ts';
import { translate } from '../../translations/translate.ts';
import type { StoredPackage } from '../offlineTypes.ts';

/** Since when a copy is too old to be worked with, and what to do. */
export function tellExpired({ expiresAt }: Pick<StoredPackage, 'expiresAt'>): string {
  return translate('offlineNav.copyExpired', { time: formatDateTime(expiresAt, currentLocale()) });
}

/** The same of several, by their names. */
export function tellAllExpired(copies: readonly Pick<StoredPackage, 'project'>[]): string {
  const names = copies.map(({ project }) => project.name).filter(Boolean);
  return translate('offlineNav.copiesExpired', { names: names.join(', ') });
}
