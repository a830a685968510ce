import type { User } from '../../core/contracts/accounts.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly user: User;
}

export function PeriodReportScreen(_: Props) {
  return <ComingScreen />;
}
