import type { User } from '../../core/contracts/accounts.ts';
import { MappingForm } from '../draft/MappingForm.tsx';
import { MuffePlanCables } from '../draft/MuffePlanCables.tsx';
import { planKinds } from '../planKinds.ts';
import { GroupRangeMapper } from '../ranges/GroupRangeMapper.tsx';
import { PairProposalReview } from '../ranges/PairProposalReview.tsx';
import { MuffeAssignments } from './MuffeAssignments.tsx';
import { MuffeCables } from './MuffeCables.tsx';
import { SplicePlanPanel } from './SplicePlanPanel.tsx';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
  readonly user: Pick<User, 'role'>;
  /** Opens a comment on the splice that `scope` identifies. */
  readonly comment: (scope: string, label: string) => void;
  readonly hasPlans: boolean;
}

/** The revisions of a closure's splice plan, and the details of the chosen one. */
export function MuffePlanPanel({ projectId, muffeId, user, comment, hasPlans }: Props) {
  return (
    <SplicePlanPanel
      kind={planKinds.Muffe}
      projectId={projectId}
      ownerId={muffeId}
      user={user}
      hasPlans={hasPlans}
      parts={{
        proposals: ({ id, version }) => (
          <PairProposalReview projectId={projectId} planId={id} planVersion={version} />
        ),
        draftTools: (plan) => (
          <>
            <MuffePlanCables projectId={projectId} plan={plan} />
            <MappingForm projectId={projectId} plan={plan} />
            <GroupRangeMapper
              projectId={projectId}
              planId={plan.id}
              version={plan.version}
              cables={plan.cables}
            />
          </>
        ),
        cables: (plan) => <MuffeCables plan={plan} />,
        assignments: (plan) => (
          <MuffeAssignments projectId={projectId} plan={plan} user={user} comment={comment} />
        ),
      }}
    />
  );
}
