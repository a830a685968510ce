import type { User } from '../../core/contracts/accounts.ts';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
  readonly user: User;
  /** Begins a comment on the splice that the scope names. */
  readonly comment: (scope: string, label: string) => void;
  readonly hasPlans: boolean;
}

/** The revisions of a closure's splice plan, and one of them in full. */
export function MuffePlanPanel(_props: Props) {
  return null;
}
