import type { User } from '../../core/contracts/accounts.ts';
import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { useNavigateToComments } from '../../editing/comments/useNavigateToComments.ts';
import { MuffePlanPanel } from '../../splice-plans/panel/MuffePlanPanel.tsx';

interface Props {
  readonly muffe: Pick<MuffeDetail, 'projectId' | 'id' | 'detailedSplicing' | 'activeSplicePlanId'>;
  readonly user: Pick<User, 'role'>;
}

/** The splice plan of a closure. Comments on its splices are written on the closure's comments page. */
export function MuffePlan({ muffe, user }: Props) {
  const comment = useNavigateToComments('Muffe', muffe);
  return (
    <MuffePlanPanel
      projectId={muffe.projectId}
      muffeId={muffe.id}
      user={user}
      comment={(value, label) => comment({ value, label })}
      hasPlans={muffe.detailedSplicing || muffe.activeSplicePlanId !== null}
    />
  );
}
