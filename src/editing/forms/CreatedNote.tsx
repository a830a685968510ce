import { Link } from 'react-router';
import { useTexts } from '../../translations/useTexts.ts';

/** What a form has created, while its user was already typing something else. */
export interface CreatedRecord {
  readonly name?: string | undefined;
  readonly path?: string | undefined;
}

/** Tells late what is there already, before the next press creates another one. */
export function CreatedNote({ created }: { readonly created: CreatedRecord | undefined }) {
  const { t } = useTexts();
  if (!created) return null;
  return (
    <p role="status" className="done-note">
      {created.name ? t('lateSuccess.created', { name: created.name }) : t('lateSuccess.createdUnnamed')}{' '}
      {created.path && <Link to={created.path}>{t('lateSuccess.open')}</Link>}
    </p>
  );
}
