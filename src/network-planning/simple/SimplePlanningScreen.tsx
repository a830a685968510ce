import { Plus } from 'lucide-react';
import { useState } from 'react';
import { Link, useParams } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import type { SearchedKind } from '../../core/contracts/objectSearch.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PlanningTabs } from '../PlanningTabs.tsx';
import { type PlanningKind, readPlanningKind } from '../planningKinds.ts';
import { KvzPlanningWorkspace } from '../splices/KvzPlanningWorkspace.tsx';
import { SimpleMuffePlan } from './SimpleMuffePlan.tsx';
import { SimplePopPlan } from './SimplePopPlan.tsx';

/**
 * Plans a cabinet, closure or POP on a single page. Supports only cables with twelve fibres per tube. Replaced by
 * the guided planning in `splices/` and `pop/`: no page links here, but bookmarks still work.
 */
export function SimplePlanningScreen() {
  const { t } = useTexts();
  const { id: projectId = '', kind: askedKind, ownerId } = useParams();
  const kind = readPlanningKind(askedKind);
  if (!kind) return <ErrorAlert error={new ApiError(404, 'NOT_FOUND')} />;
  const project = `/projects/${projectId}`;
  const linkTo = (to: PlanningKind) => `${project}/splice-planning/${to}`;
  return (
    <>
      <div className="planning-head">
        <BackLink to={ownerId ? linkTo(kind) : `${project}/network-planning`} label="screenNav.back" />
        <h1>{t('simplePlanning.title')}</h1>
      </div>
      <PlanningTabs label={t('simplePlanning.title')} current={kind} linkTo={linkTo} />
      {ownerId ? (
        <SimplePlan projectId={projectId} kind={kind} ownerId={ownerId} />
      ) : (
        <OwnerChoice key={kind} projectId={projectId} kind={kind} />
      )}
    </>
  );
}

interface Props {
  readonly projectId: string;
  readonly kind: PlanningKind;
}

function SimplePlan({ projectId, kind, ownerId }: Props & { readonly ownerId: string }) {
  if (kind === 'kvz') return <KvzPlanningWorkspace projectId={projectId} kvzId={ownerId} />;
  if (kind === 'popEvs') return <SimplePopPlan projectId={projectId} popId={ownerId} />;
  return <SimpleMuffePlan projectId={projectId} muffeId={ownerId} />;
}

const searchedKinds = {
  kvz: 'Kvz',
  muffen: 'Muffe',
  popEvs: 'Pop',
} as const satisfies Record<PlanningKind, SearchedKind>;

function OwnerChoice({ projectId, kind }: Props) {
  const { t } = useTexts();
  const [chosenId, choose] = useState('');
  const project = `/projects/${projectId}`;
  return (
    <section className="panel">
      <RemoteObjectPicker
        projectId={projectId}
        kind={searchedKinds[kind]}
        title={t(`simplePlanning.choose.${kind}`)}
        value={chosenId}
        onChange={(id) => choose(id ?? '')}
      />
      <div className="actions">
        {chosenId && (
          <Link className="button primary" to={`${project}/splice-planning/${kind}/${chosenId}`}>
            {t('simplePlanning.open')}
          </Link>
        )}
        <Link className="button" to={`${project}/network-planning/${kind}/new`}>
          <Plus size={20} aria-hidden />
          {t(`simplePlanning.add.${kind}`)}
        </Link>
      </div>
    </section>
  );
}
