import { Wrench } from 'lucide-react';
import { Link, Navigate, useParams, useSearchParams } from 'react-router';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { AdvancedTools } from '../advanced/AdvancedTools.tsx';
import { PlanningHead } from '../PlanningHead.tsx';
import { readPlanningKind } from '../planningKinds.ts';
import { CableStep } from './CableStep.tsx';
import { ObjectStep } from './ObjectStep.tsx';

/** Steps 1 and 2 of planning, and its advanced tools. */
export function NetworkPlanningScreen() {
  const { t } = useTexts();
  const { id: projectId = '', step = 'objects' } = useParams();
  const [parameters] = useSearchParams();
  const project = `/projects/${projectId}`;
  switch (step) {
    case 'splice':
      return <Navigate to={`${project}/splice-planning/kvz`} replace />;
    case 'validate':
    case 'documents':
      return <Navigate to={`${project}/network-planning/advanced`} replace />;
    case 'advanced':
      return <AdvancedTools projectId={projectId} />;
  }

  const isCableStep = step === 'cables';
  const kind = readPlanningKind(step) ?? readPlanningKind(parameters.get('type')) ?? 'kvz';
  return (
    <>
      <PlanningHead projectId={projectId} step={isCableStep ? 2 : 1} back="" />
      {isCableStep ? <CableStep projectId={projectId} /> : <ObjectStep projectId={projectId} kind={kind} />}
      <CollapsibleSection title={t('planningFlow.more')}>
        <Link to={`${project}/network-planning/advanced`} className="button">
          <Wrench size={20} aria-hidden />
          {t('planningFlow.advanced')}
        </Link>
      </CollapsibleSection>
    </>
  );
}
