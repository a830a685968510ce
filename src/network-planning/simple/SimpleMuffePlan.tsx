import { useQuery } from '@tanstack/react-query';
import { muffeWorkspaceQuery } from '../../splice-plans/muffeWorkspaceQuery.ts';
import { planKinds } from '../../splice-plans/planKinds.ts';
import { networkPointLabel } from '../networkPointLabel.ts';
import { SavedMuffePairs } from '../splices/SavedMuffePairs.tsx';
import { SimpleMuffePairs } from './SimpleMuffePairs.tsx';
import { SimplePlan } from './SimplePlan.tsx';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
}

export function SimpleMuffePlan({ projectId, muffeId }: Props) {
  const query = useQuery(muffeWorkspaceQuery(projectId, muffeId));
  return (
    <SimplePlan
      place={{ projectId, kind: 'muffen', ownerId: muffeId }}
      kind={planKinds.Muffe}
      query={query}
      name={({ owner }) => networkPointLabel(owner, 'MUFFE')}
      editor={(workspace, plan) => <SimpleMuffePairs muffeId={muffeId} workspace={workspace} plan={plan} />}
      saved={(workspace) => <SavedMuffePairs muffeId={muffeId} workspace={workspace} />}
    />
  );
}
