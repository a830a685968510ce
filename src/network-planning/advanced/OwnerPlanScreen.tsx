import { ExternalLink, Plus, Server } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link, useParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { MuffePlan } from '../../objects/muffe/MuffePlan.tsx';
import { useMuffe } from '../../objects/muffe/useMuffe.ts';
import { PopPlan } from '../../objects/pop/PopPlan.tsx';
import { usePop } from '../../objects/pop/usePop.ts';
import { ManualPlanningContext } from '../../splice-plans/manualPlanning.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { networkPointLabel } from '../networkPointLabel.ts';
import { DistributionPanel } from './DistributionPanel.tsx';

interface Props {
  readonly user: User;
  /** Whether it is a POP's plan, else a closure's. */
  readonly pop?: boolean;
}

/** The whole plan of one closure or POP, where new splices wait for their cabinet. */
export function OwnerPlanScreen({ user, pop = false }: Props) {
  const { id: projectId = '', ownerId = '' } = useParams();
  return (
    <ManualPlanningContext value>
      <BackLink
        to={`/projects/${projectId}/network-planning/${pop ? 'popEvs' : 'muffen'}`}
        label="screenNav.back"
      />
      {pop ? (
        <PopOwner projectId={projectId} id={ownerId} user={user} />
      ) : (
        <MuffeOwner projectId={projectId} id={ownerId} user={user} />
      )}
    </ManualPlanningContext>
  );
}

interface OwnerProps {
  readonly projectId: string;
  readonly id: string;
  readonly user: User;
}

function MuffeOwner({ projectId, id, user }: OwnerProps) {
  const query = useMuffe(projectId, id);
  const muffe = useShownRecord(query);
  if (!muffe) return <QueryState query={query} />;
  return (
    <>
      <OwnerHead projectId={projectId} id={id} kind="Muffe" name={networkPointLabel(muffe, 'MUFFE')} />
      <DistributionPanel projectId={projectId} ownerId={id} />
      <MuffePlan muffe={muffe} user={user} />
      <QueryState query={query} />
    </>
  );
}

function PopOwner({ projectId, id, user }: OwnerProps) {
  const { t } = useTexts();
  const query = usePop({ projectId, id });
  const pop = useShownRecord(query);
  if (!pop) return <QueryState query={query} />;
  return (
    <>
      <OwnerHead projectId={projectId} id={id} kind="Pop" name={networkPointLabel(pop, 'POP')}>
        <Link to={`${objectPath(projectId, 'Pop', id)}/evs`} className="button">
          <Server size={20} aria-hidden />
          {t('manualPlanning.actions.evs')}
        </Link>
      </OwnerHead>
      <DistributionPanel projectId={projectId} ownerId={id} pop />
      <PopPlan pop={pop} user={user} />
      <QueryState query={query} />
    </>
  );
}

interface HeadProps {
  readonly projectId: string;
  readonly id: string;
  readonly kind: 'Muffe' | 'Pop';
  readonly name: string;
  readonly children?: ReactNode;
}

function OwnerHead({ projectId, id, kind, name, children }: HeadProps) {
  const { t } = useTexts();
  const newCable = `/projects/${projectId}/network-planning/cables/new?${kind.toLowerCase()}=${id}`;
  return (
    <>
      <PageHeader title={t('manualPlanning.title')} description={name} />
      <div className="actions">
        <Link to={objectPath(projectId, kind, id)} className="button">
          <ExternalLink size={20} aria-hidden />
          {t('manualPlanning.openWorkPage')}
        </Link>
        <Link to={newCable} className="button">
          <Plus size={20} aria-hidden />
          {t('manualPlanning.actions.newCable')}
        </Link>
        {children}
      </div>
      <p className="soft">{t('manualPlanning.draftOnly')}</p>
    </>
  );
}
