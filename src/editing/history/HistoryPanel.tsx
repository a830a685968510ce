import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  /** At most one of the objects; without any, the history is the whole project's. */
  readonly kvzId?: string;
  readonly muffeId?: string;
  readonly schachtId?: string;
  readonly popId?: string;
}

/** Who changed what at an object, page by page. */
export function HistoryPanel(_props: Props) {
  const { t } = useTexts();
  return <ComingScreen title={t('history')} />;
}
