import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { CableDistribution, GROUP_STATES, type PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';
import { type CableReach, nameTube } from '../../core/display/nameTube.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly ownerId: string;
  /** Whether the owner is a POP. Otherwise it is a closure. */
  readonly pop?: boolean;
  /** If undefined, the user selects a cable. */
  readonly cable?: PlanningCable;
}

/** Shows how the approved plan of a closure or POP uses the tubes of a cable. */
export function DistributionPanel({ cable, ...owner }: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={t('manualPlanning.distribution')} onDemand>
      {cable === undefined ? (
        <ChosenDistribution {...owner} />
      ) : (
        <Distribution {...owner} cableId={cable.id} reach={cable} />
      )}
      <p className="soft">{t('manualPlanning.distributionHint')}</p>
    </CollapsibleSection>
  );
}

function ChosenDistribution(owner: Omit<Props, 'cable'>) {
  const { t } = useTexts();
  const [cableId, setCableId] = useState('');
  return (
    <>
      <RemoteObjectPicker
        projectId={owner.projectId}
        kind="CableConnection"
        value={cableId}
        onChange={(id) => setCableId(id ?? '')}
        title={t('reziz.physicalCable')}
      />
      {cableId !== '' && <Distribution key={cableId} {...owner} cableId={cableId} />}
    </>
  );
}

interface DistributionProps extends Omit<Props, 'cable'> {
  readonly cableId: string;
  /** Where the cable leads, if known. Determines whether its tubes are called HK-Bd or Bd. */
  readonly reach?: CableReach;
}

function Distribution({ projectId, ownerId, pop = false, cableId, reach }: DistributionProps) {
  const { t } = useTexts();
  const query = useQuery(
    readQuery(
      queryKeys.reziz(pop ? 'popPlan' : 'plan', 'distribution', projectId, ownerId, cableId),
      withQuery(apiPath`/projects/${projectId}/planning/distribution/${cableId}`, {
        ownerType: pop ? 'POP' : 'MUFFE',
        ownerId,
      }),
      CableDistribution,
    ),
  );
  const cables = useProjectCables(projectId);
  if (!query.data) return <QueryState query={query} />;
  const { cable, plan, connected, topologyConfirmed, groups } = query.data;
  const count = (state: string) => groups.filter((group) => group.state === state).length;
  return (
    <>
      <div className="heading">
        <h3>{nameMentionedCableBesideEnds({ id: cableId, label: cable.label }, cables)}</h3>
        {plan && <span className="badge completed">{t(`reziz.planStatuses.${plan.status}`)}</span>}
      </div>
      {!plan && <p className="work-warning">{t('work.incomplete')}</p>}
      {!connected && !topologyConfirmed && (
        <p className="work-warning">{t('manualPlanning.topologyUnconfirmed')}</p>
      )}
      <FactList facts={GROUP_STATES.map((state) => [t(`manualPlanning.states.${state}`), count(state)])} />
      {groups.length === 0 && <p className="work-warning">{t('manualPlanning.unknownCapacity')}</p>}
      <ul className="group-states">
        {groups.map(({ id, number, rezizCount, state }) => (
          <li key={id}>
            {nameTube(number, reach ?? cable)} · {rezizCount}F · {t(`manualPlanning.states.${state}`)}
          </li>
        ))}
      </ul>
      <QueryState query={query} />
    </>
  );
}
