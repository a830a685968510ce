import type { CableConnection } from '../../../core/contracts/cables.ts';
import { ComingScreen } from '../../../core/ui/ComingScreen.tsx';
import { useTexts } from '../../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly cable: CableConnection;
}

/** Prepares another run of a cable, or its replacement by a new one. */
export function TopologyChangeEditor(_props: Props) {
  const { t } = useTexts();
  return <ComingScreen title={t('stage322.correctConnection')} />;
}
