import { Link } from 'react-router';
import { useTexts } from '../../translations/useTexts.ts';

/** A record that was created while the user was already typing the next one. */
export interface CreatedRecord {
  readonly name?: string | undefined;
  readonly path?: string | undefined;
}

/** Reports a record whose creation only became known late, so that the user doesn't create it again. */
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
