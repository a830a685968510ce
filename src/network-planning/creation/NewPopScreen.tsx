import { useNavigate, useParams } from 'react-router';
import { PopForm } from '../../objects/pop/PopForm.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CreationPage } from './CreationPage.tsx';

/** Creates a POP. */
export function NewPopScreen() {
  const { t } = useTexts();
  const navigate = useNavigate();
  const { id: projectId = '' } = useParams();
  return (
    <CreationPage title={t('pop.new')} step="popEvs">
      <PopForm
        projectId={projectId}
        onSaved={(popId) =>
          navigate(`/projects/${projectId}/network-planning/created/popEvs/${popId}`, { replace: true })
        }
      />
    </CreationPage>
  );
}
