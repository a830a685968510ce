import { useNavigate } from 'react-router';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ProjectForm } from './ProjectForm.tsx';

export function NewProjectPage() {
  const { t } = useTexts();
  const navigate = useNavigate();
  return (
    <>
      <BackLink to="/projects" />
      <PageHeader title={t('newProject')} />
      <section className="panel">
        <ProjectForm onSaved={(projectId) => navigate(`/projects/${projectId}`, { replace: true })} />
      </section>
    </>
  );
}
