import { useNavigate, useParams } from 'react-router';
import { objectPath } from '../../core/display/objectPath.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { KvzForm } from './KvzForm.tsx';

export function NewKvzPage() {
  const { t } = useTexts();
  const navigate = useNavigate();
  const { id: projectId = '' } = useParams();
  return (
    <>
      <BackLink to={`/projects/${projectId}`} label="backToProject" />
      <PageHeader title={t('newKvz')} />
      <section className="panel">
        <KvzForm
          projectId={projectId}
          onSaved={(kvzId) => navigate(objectPath(projectId, 'Kvz', kvzId), { replace: true })}
        />
      </section>
    </>
  );
}
