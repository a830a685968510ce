import { ExternalLink, Plus, Server } from 'lucide-react';
import type { ReactNode } from 'react';
import { useParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { MuffePlan } from '../../objects/muffe/MuffePlan.tsx';
import { useMuffe } from '../../objects/muffe/useMuffe.ts';
import { PopPlan } from '../../objects/pop/PopPlan.tsx';
import { usePop } from '../../objects/pop/usePop.ts';
import { ManualPlanningContext } from '../../splice-plans/manualPlanning.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { networkPointLabel } from '../networkPointLabel.ts';
import { DistributionPanel } from './DistributionPanel.tsx';
import { PointPage } from './PointPage.tsx';

interface Props {
  readonly user: User;
  /** Whether the plan belongs to a POP. Otherwise it belongs to a closure. */
  readonly pop?: boolean;
}

/** Edits the whole plan of a closure or POP. The server derives which cabinet each new splice has to wait for. */
export function OwnerPlanScreen({ user, pop = false }: Props) {
  const { id: projectId = '', ownerId: id = '' } = useParams();
  const Plan = pop ? PopOwnerPlan : MuffeOwnerPlan;
  return (
    <ManualPlanningContext value>
      <Plan projectId={projectId} id={id} user={user} />
    </ManualPlanningContext>
  );
}

interface OwnerProps {
  readonly projectId: string;
  readonly id: string;
  readonly user: User;
}

function MuffeOwnerPlan({ projectId, id, user }: OwnerProps) {
  const query = useMuffe(projectId, id);
  const muffe = useShownRecord(query);
  return (
    <>
      {muffe && (
        <OwnerPlan projectId={projectId} id={id} name={networkPointLabel(muffe, 'MUFFE')}>
          <MuffePlan muffe={muffe} user={user} />
        </OwnerPlan>
      )}
      <QueryState query={query} />
    </>
  );
}

function PopOwnerPlan({ projectId, id, user }: OwnerProps) {
  const query = usePop({ projectId, id });
  const pop = useShownRecord(query);
  return (
    <>
      {pop && (
        <OwnerPlan projectId={projectId} id={id} name={networkPointLabel(pop, 'POP')} pop>
          <PopPlan pop={pop} user={user} />
        </OwnerPlan>
      )}
      <QueryState query={query} />
    </>
  );
}

interface PlanProps {
  readonly projectId: string;
  readonly id: string;
  readonly name: string;
  readonly pop?: boolean;
  readonly children: ReactNode;
}

function OwnerPlan({ projectId, id, name, pop = false, children }: PlanProps) {
  const { t } = useTexts();
  const planning = `/projects/${projectId}/network-planning`;
  const owner = objectPath(projectId, pop ? 'Pop' : 'Muffe', id);
  return (
    <PointPage
      back={`${planning}/${pop ? 'popEvs' : 'muffen'}`}
      title={t('manualPlanning.title')}
      description={name}
      links={[
        [owner, 'manualPlanning.openWorkPage', ExternalLink],
        [`${planning}/cables/new?${pop ? 'pop' : 'muffe'}=${id}`, 'manualPlanning.actions.newCable', Plus],
        ...(pop ? [[`${owner}/evs`, 'manualPlanning.actions.evs', Server] as const] : []),
      ]}
    >
      {children}
      <DistributionPanel projectId={projectId} ownerId={id} pop={pop} />
      <p className="soft">{t('manualPlanning.draftOnly')}</p>
    </PointPage>
  );
}
