import { useNavigate, useParams } from 'react-router';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { SchachtBackLink } from './SchachtBackLink.tsx';
import { SchachtForm } from './SchachtForm.tsx';

export function NewSchachtPage() {
  const { t } = useTexts();
  const navigate = useNavigate();
  const { id: projectId = '' } = useParams();
  return (
    <>
      <SchachtBackLink projectId={projectId} />
      <PageHeader title={t('network.newSchacht')} />
      <section className="panel">
        <SchachtForm
          projectId={projectId}
          onSaved={(schachtId) => navigate(`/projects/${projectId}/schachts/${schachtId}`, { replace: true })}
        />
      </section>
    </>
  );
}
