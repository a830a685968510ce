import { Navigate, useNavigate, useParams } from 'react-router';
import { useTexts } from '../../translations/useTexts.ts';
import { PlanningHead } from '../PlanningHead.tsx';
import { PlanningTabs } from '../PlanningTabs.tsx';
import { type PlanningKind, readPlanningKind } from '../planningKinds.ts';
import { PopPlanningWorkspace } from '../pop/PopPlanningWorkspace.tsx';
import { KvzPlanningWorkspace } from './KvzPlanningWorkspace.tsx';
import { MuffePlanningWorkspace } from './MuffePlanningWorkspace.tsx';
import { PlanningObjectChooser } from './PlanningObjectChooser.tsx';

/** Step 3 of planning: the splices of a single cabinet, closure or POP. */
export function SplicePlanningScreen() {
  const { t } = useTexts();
  const navigate = useNavigate();
  const { id: projectId = '', kind: askedKind = 'kvz', ownerId } = useParams();
  const kind = readPlanningKind(askedKind);
  const project = `/projects/${projectId}`;
  if (!kind) return <Navigate to={`${project}/network-planning`} replace />;

  const linkTo = (to: PlanningKind) => `${project}/splice-planning/${to}`;
  return (
    <>
      <PlanningHead
        projectId={projectId}
        step={3}
        back={ownerId ? `/splice-planning/${kind}` : '/network-planning/cables'}
      />
      <PlanningTabs label={t('simplePlanning.title')} current={kind} linkTo={linkTo} />
      {ownerId ? (
        <Workspace projectId={projectId} kind={kind} ownerId={ownerId} />
      ) : (
        <PlanningObjectChooser
          key={kind}
          projectId={projectId}
          kind={kind}
          onChoose={(id) => void navigate(`${linkTo(kind)}/${id}`)}
        />
      )}
    </>
  );
}

interface WorkspaceProps {
  readonly projectId: string;
  readonly kind: PlanningKind;
  readonly ownerId: string;
}

function Workspace({ projectId, kind, ownerId }: WorkspaceProps) {
  if (kind === 'kvz') return <KvzPlanningWorkspace projectId={projectId} kvzId={ownerId} />;
  if (kind === 'popEvs') return <PopPlanningWorkspace projectId={projectId} popId={ownerId} />;
  return <MuffePlanningWorkspace projectId={projectId} muffeId={ownerId} />;
}
