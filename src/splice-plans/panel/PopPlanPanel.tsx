import type { User } from '../../core/contracts/accounts.ts';
import type { PopSpliceAssignment } from '../../core/contracts/splicePlans.ts';
import { SpliceProposalsPanel } from '../../editing/proposals/SpliceProposalsPanel.tsx';
import { PopAssignmentEditor } from '../draft/PopAssignmentEditor.tsx';
import { PopPlanCables } from '../draft/PopPlanCables.tsx';
import { planKinds } from '../planKinds.ts';
import { EvsRangeMapper } from '../ranges/EvsRangeMapper.tsx';
import { PopAssignments } from './PopAssignments.tsx';
import { PopCables } from './PopCables.tsx';
import { SplicePlanPanel } from './SplicePlanPanel.tsx';

interface Props {
  readonly projectId: string;
  readonly popId: string;
  readonly user: Pick<User, 'role'>;
  readonly comment: (assignment: PopSpliceAssignment) => void;
}

/** The revisions of a POP's splice plan, and the details of the chosen one. */
export function PopPlanPanel({ projectId, popId, user, comment }: Props) {
  return (
    <SplicePlanPanel
      kind={planKinds.Pop}
      projectId={projectId}
      ownerId={popId}
      user={user}
      parts={{
        proposals: ({ id, version }) => (
          <SpliceProposalsPanel projectId={projectId} planId={id} version={version} />
        ),
        draftTools: (plan) => (
          <>
            <PopPlanCables projectId={projectId} popId={popId} plan={plan} />
            <EvsRangeMapper
              projectId={projectId}
              popId={popId}
              planId={plan.id}
              version={plan.version}
              cables={plan.cables}
            />
            <PopAssignmentEditor projectId={projectId} popId={popId} plan={plan} />
          </>
        ),
        cables: (plan) => <PopCables projectId={projectId} plan={plan} />,
        assignments: (plan) => (
          <PopAssignments projectId={projectId} plan={plan} user={user} comment={comment} />
        ),
      }}
    />
  );
}
