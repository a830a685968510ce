/*
 * Shows `PopForm` inside the creation page and, once a POP is saved, replaces the form's history
 * entry with the page of the created POP.
 */
import { useNavigate, useParams } from 'react-router';
import { PopForm } from '../../objects/pop/PopForm.tsx';
import { CreationPage } from './CreationPage.tsx';

export function NewPopScreen() {
  const navigate = useNavigate();
  const { id: projectId = '' } = useParams();
  return (
    <CreationPage title="pop.new" list="popEvs">
      <PopForm
        projectId={projectId}
        onSaved={(popId) =>
          navigate(`/projects/${projectId}/network-planning/created/popEvs/${popId}`, { replace: true })
        }
      />
    </CreationPage>
  );
}
