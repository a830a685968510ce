import { FileSpreadsheet, Plus } from 'lucide-react';
import { Link } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useTexts } from '../../translations/useTexts.ts';

export function ProjectCreateActions({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const { localOnly } = useOfflineData();
  if (user.role !== 'ADMIN' || localOnly) return null;
  return (
    <div className="actions create-actions">
      <Link to="/projects/new" className="button primary">
        <Plus size={20} aria-hidden />
        {t('newProject')}
      </Link>
      <Link to="/projects/import" className="button">
        <FileSpreadsheet size={20} aria-hidden />
        {t('projectImport.entryButton')}
      </Link>
    </div>
  );
}
