import type { User } from '../../core/contracts/accounts.ts';

interface Props {
  readonly user: User;
}

/** One splice to be made, online. */
export function SpliceTaskScreen(_props: Props) {
  return null;
}
