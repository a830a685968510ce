import type { User } from '../../core/contracts/accounts.ts';
import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly muffe: MuffeDetail;
  readonly user: User;
  /** Of the directions; the page outlasts a look at another section. */
  readonly page: number;
  readonly onPage: (page: number) => void;
}

/** The directions of a closure, and whether their list is complete. */
export function MuffeDirections(_props: Props) {
  return <ComingScreen />;
}
