import { useQuery } from '@tanstack/react-query';
import { planKinds } from '../../splice-plans/planKinds.ts';
import { type PopPlace, popWorkspaceQuery } from '../../splice-plans/popWorkspaceQuery.ts';
import { networkPointLabel } from '../networkPointLabel.ts';
import { SavedPlacements } from '../pop/SavedPlacements.tsx';
import { SimplePlan } from './SimplePlan.tsx';
import { SimplePopEvsAssign } from './SimplePopEvsAssign.tsx';

export function SimplePopPlan({ projectId, popId }: PopPlace) {
  const query = useQuery(popWorkspaceQuery({ projectId, popId }));
  return (
    <SimplePlan
      place={{ projectId, kind: 'popEvs', ownerId: popId }}
      kind={planKinds.Pop}
      query={query}
      name={({ owner }) => networkPointLabel(owner, 'POP')}
      editor={(workspace, plan) => <SimplePopEvsAssign popId={popId} workspace={workspace} plan={plan} />}
      saved={(workspace) => <SavedPlacements popId={popId} workspace={workspace} />}
    />
  );
}
