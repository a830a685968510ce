import type { User } from '../../core/contracts/accounts.ts';
import type { PopDetail } from '../../core/contracts/pops.ts';
import { useCablesAt } from '../../editing/cables/useCablesAt.ts';
import { useNavigateToComments } from '../../editing/comments/useNavigateToComments.ts';
import { formatPopAssignmentLabel } from '../../splice-plans/formatPopAssignmentLabel.ts';
import { PopPlanPanel } from '../../splice-plans/panel/PopPlanPanel.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly pop: PopDetail;
  readonly user: User;
}

/** The splice plan of a POP. Comments on its splices are written on the POP's comments page. */
export function PopPlan({ pop, user }: Props) {
  const { t } = useTexts();
  const comment = useNavigateToComments('Pop', pop);
  const atPop = useCablesAt(pop.projectId, { type: 'POP', id: pop.id });
  return (
    <PopPlanPanel
      projectId={pop.projectId}
      popId={pop.id}
      user={user}
      comment={(assignment) => {
        comment({
          value: assignment.id,
          label: formatPopAssignmentLabel(assignment, t('pop.cassette'), atPop),
        });
      }}
    />
  );
}
