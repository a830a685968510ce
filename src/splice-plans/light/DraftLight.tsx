import { useQuery } from '@tanstack/react-query';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { MuffeSplicePlan, PopSplicePlan } from '../../core/contracts/splicePlans.ts';
import { ownerWorkspaceQuery } from '../ownerWorkspaceQuery.ts';
import { type PlanPlace, planQueryOf } from '../planKinds.ts';
import { PlanLight } from './PlanLight.tsx';

interface Props {
  readonly place: PlanPlace;
  /** Ids of tubes that are about to be put in reserve. */
  readonly reserving?: readonly string[];
}

/** Who gets no light by a draft, where no more of it is at hand than its place. */
export function DraftLight({ place, reserving }: Props) {
  const { data: plan } = useQuery(planQueryOf(place));
  return plan && <LoadedDraft plan={plan} reserving={reserving} />;
}

interface LoadedProps {
  readonly plan: MuffeSplicePlan | PopSplicePlan;
  readonly reserving: Props['reserving'] | undefined;
}

function LoadedDraft({ plan, reserving }: LoadedProps) {
  const { id, projectId } = plan;
  const { data: workspace } = useQuery({
    ...ownerWorkspaceQuery(projectId, plan),
    refetchInterval: repeatAfterFailure,
  });
  if (workspace?.plan?.id !== id) return null;
  const ownerId = 'popId' in plan ? plan.popId : plan.muffeId;
  return <PlanLight projectId={projectId} ownerId={ownerId} workspace={workspace} reserving={reserving} />;
}
