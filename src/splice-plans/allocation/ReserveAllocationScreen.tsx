import type { User } from '../../core/contracts/accounts.ts';

interface Props {
  readonly user: User;
}

/** Puts reserves of a closure's plan to use for a new cabinet behind it, and takes them back. */
export function ReserveAllocationScreen(_props: Props) {
  return null;
}
