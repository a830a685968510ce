import type { User } from '../../core/contracts/accounts.ts';
import { RemainingWorkList } from '../../field-work/remaining/RemainingWorkList.tsx';

interface Props {
  readonly projectId: string;
  readonly user: User;
}

/** The POPs of a project. */
export function PopListSection({ projectId }: Props) {
  return <RemainingWorkList projectId={projectId} kind="Pop" />;
}
