/*
 * Renders a small line saying who changed something and when, in the user's language, or nothing
 * if no person is known.
 */
import type { UserRef } from '../core/contracts/fields.ts';
import { formatDateTime } from '../core/display/formatDateTime.ts';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly person: UserRef | null | undefined;
  readonly date: string | null | undefined;
}

export function ChangedByLine({ person, date }: Props) {
  const { t, locale } = useTexts();
  if (!person) return null;
  return <small>{t('changedBy', { name: person.name, date: formatDateTime(date, locale) })}</small>;
}
