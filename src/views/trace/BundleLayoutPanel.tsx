import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly kvzId: string;
  /** Both are shown until a layout brings its own. */
  readonly kvzNumber?: string | undefined;
  readonly kvzAddress?: string | null | undefined;
  readonly pkg?: StoredPackage | null;
  readonly operations?: readonly QueuedOperation[];
  readonly defaultOpen?: boolean;
}

/** What the tubes of a cabinet's cables are for. */
export function BundleLayoutPanel(_props: Props) {
  const { t } = useTexts();
  return <ComingScreen title={t('bdLayout.title')} />;
}
