import type { User } from '../../core/contracts/accounts.ts';
import { FormToggle } from '../../editing/forms/FormToggle.tsx';
import { RemainingWorkList } from '../../field-work/remaining/RemainingWorkList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PopForm } from './PopForm.tsx';

interface Props {
  readonly projectId: string;
  readonly user: User;
}

/** The POPs of a project, and a form for a new one. */
export function PopListSection({ projectId, user }: Props) {
  const { t } = useTexts();
  return (
    <>
      {user.role === 'ADMIN' && (
        <FormToggle title={t('pop.title')} label={t('pop.new')}>
          {(close) => <PopForm projectId={projectId} onSaved={close} />}
        </FormToggle>
      )}
      <RemainingWorkList projectId={projectId} kind="Pop" />
    </>
  );
}
