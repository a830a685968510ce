import type { User } from '../../core/contracts/accounts.ts';

import type { PopSpliceAssignment } from '../../core/contracts/splicePlans.ts';

interface Props {
  readonly projectId: string;
  readonly popId: string;
  readonly user: User;
  readonly comment: (assignment: PopSpliceAssignment) => void;
}

/** The revisions of a POP's splice plan, and one of them in full. */
export function PopPlanPanel(_props: Props) {
  return null;
}
