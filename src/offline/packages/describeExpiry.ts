import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { currentLocale } from '../../translations/currentLanguage.ts';
import { translate } from '../../translations/translate.ts';
import type { StoredPackage } from '../offlineTypes.ts';

/** Message that says since when a copy has been too old to use, and what to do. */
export function describeExpiry({ expiresAt }: Pick<StoredPackage, 'expiresAt'>): string {
  return translate('offlineNav.copyExpired', { time: formatDateTime(expiresAt, currentLocale()) });
}

/** The same message for several projects, by name. */
export function describeExpiries(copies: readonly Pick<StoredPackage, 'project'>[]): string {
  const names = copies.map(({ project }) => project.name).filter(Boolean);
  return translate('offlineNav.copiesExpired', { names: names.join(', ') });
}
