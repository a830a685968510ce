import { useQuery } from '@tanstack/react-query';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { MuffeWorkspace, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { muffeWorkspaceQuery } from '../muffeWorkspaceQuery.ts';
import { type PlanPlace, planQueryOf } from '../planKinds.ts';
import { popWorkspaceQuery } from '../popWorkspaceQuery.ts';
import { PlanLight } from './PlanLight.tsx';

interface Props {
  readonly place: PlanPlace;
  /** Ids of tubes that are about to be put in reserve. */
  readonly reserving?: readonly string[];
}

/** Who gets no light by a draft, where no more of it is at hand than its place. */
export function DraftLight(props: Props) {
  const { data: plan } = useQuery(planQueryOf(props.place));
  if (!plan) return null;
  return 'popId' in plan ? (
    <PopDraft {...props} ownerId={plan.popId} />
  ) : (
    <MuffeDraft {...props} ownerId={plan.muffeId} />
  );
}

interface OwnedProps extends Props {
  readonly ownerId: string;
}

function MuffeDraft(props: OwnedProps) {
  const query = muffeWorkspaceQuery(props.place.projectId, props.ownerId);
  const { data } = useQuery({ ...query, refetchInterval: repeatAfterFailure });
  return <LoadedDraft {...props} workspace={data} />;
}

function PopDraft(props: OwnedProps) {
  const query = popWorkspaceQuery({ projectId: props.place.projectId, popId: props.ownerId });
  const { data } = useQuery({ ...query, refetchInterval: repeatAfterFailure });
  return <LoadedDraft {...props} workspace={data} />;
}

interface LoadedProps extends OwnedProps {
  readonly workspace: MuffeWorkspace | PopWorkspace | undefined;
}

function LoadedDraft({ place: { projectId, planId }, ownerId, reserving, workspace }: LoadedProps) {
  if (workspace?.plan?.id !== planId) return null;
  return <PlanLight projectId={projectId} ownerId={ownerId} workspace={workspace} reserving={reserving} />;
}
