import { Link } from 'react-router';
import { ApiError } from '../core/api/ApiError.ts';
import type { User } from '../core/contracts/accounts.ts';
import { ErrorState } from '../core/ui/ErrorState.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { ImportFlow } from './wizard/ImportFlow.tsx';

export default function ProjectImportWizard({ user }: { readonly user: User }) {
  return user.role === 'ADMIN' ? <ImportFlow /> : <AdminsOnly />;
}

function AdminsOnly() {
  const { t } = useTexts();
  return (
    <>
      <h1>{t('projectImport.title')}</h1>
      <ErrorState error={new ApiError(403, 'FORBIDDEN')} />
      <p>{t('projectImport.adminOnly')}</p>
      <div className="actions">
        <Link to="/projects" className="button">
          {t('projectImport.backToProjects')}
        </Link>
      </div>
    </>
  );
}
