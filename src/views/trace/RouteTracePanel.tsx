import type { TraceKind } from '../../core/contracts/routeTrace.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly kind: TraceKind;
  readonly objectId: string;
  /** Lets the device follow the paths while the server hasn't answered. */
  readonly pkg?: StoredPackage | null;
  readonly operations?: readonly QueuedOperation[];
  readonly defaultOpen?: boolean;
  readonly tubeId?: string;
  readonly assignmentId?: string | undefined;
}

/** The signal paths through an object. */
export function RouteTracePanel(_props: Props) {
  const { t } = useTexts();
  return <ComingScreen title={t('routeTrace.title')} />;
}
