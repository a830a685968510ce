import { useSearchParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { KvzChecklistCode } from '../../core/contracts/enumerations.ts';
import type { KvzDetail } from '../../core/contracts/kvz.ts';
import { KvzComments } from './KvzComments.tsx';

interface Props {
  readonly kvz: KvzDetail;
  readonly user: User;
}

/** The comments, opened for the item that the address names: an earlier choice must not claim the next comment. */
export function KvzCommentSection({ kvz, user }: Props) {
  const [parameters] = useSearchParams();
  const scope = KvzChecklistCode.safeParse(parameters.get('scope')).data;
  return <KvzComments key={scope} kvz={kvz} user={user} firstScope={scope} />;
}
