import type { Version } from '../core/contracts/fields.ts';
import { ComingScreen } from '../core/ui/ComingScreen.tsx';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly planId: string;
  /** Of the plan. */
  readonly version: Version;
}

/** What the source documents suggest for a draft, until each suggestion is settled. */
export function SpliceProposalsPanel(_props: Props) {
  const { t } = useTexts();
  return <ComingScreen title={t('editing.proposals')} />;
}
