import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { HistoryPanel } from '../../editing/history/HistoryPanel.tsx';
import { PrimaryDocumentLink } from '../../field-work/route/PrimaryDocumentLink.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { MuffeCableForm } from '../cables/MuffeCableForm.tsx';
import { MuffeDesignationForm } from './MuffeDesignationForm.tsx';

/** What the office corrects at a closure. */
export function MuffeDetails({ muffe }: { readonly muffe: MuffeDetail }) {
  const { t } = useTexts();
  return (
    <>
      <section className="panel">
        <h2>{t('network.editMuffe')}</h2>
        <MuffeDesignationForm muffe={muffe} />
      </section>
      {!muffe.isHouseDistribution && <ComingScreen title={t('reziz.splicePlan')} />}
      <MuffeCableForm muffe={muffe} />
      <PrimaryDocumentLink projectId={muffe.projectId} />
      <ObjectEditTools projectId={muffe.projectId} kind="Muffe" id={muffe.id} canEdit />
      <HistoryPanel projectId={muffe.projectId} muffeId={muffe.id} />
    </>
  );
}
