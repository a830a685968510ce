import { Plus } from 'lucide-react';
import { Link } from 'react-router';
import { useTexts } from '../../translations/useTexts.ts';

export function NewKvzLink({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  return (
    <div className="actions">
      <Link to={`/projects/${projectId}/kvz/new`} className="button primary">
        <Plus size={20} aria-hidden />
        {t('newKvz')}
      </Link>
    </div>
  );
}
