import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import { useTexts } from '../../translations/useTexts.ts';

/** The splices that concern a cabinet's cables; they are made elsewhere. */
export function KvzSpliceReference() {
  const { t } = useTexts();
  return (
    <>
      <p className="soft">{t('routeTrace.kvzSpliceReferenceHint')}</p>
      <ComingScreen title={t('ui339.categories.splice')} />
    </>
  );
}
