import type { KvzDetail } from '../../core/contracts/kvz.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { HistoryPanel } from '../../editing/history/HistoryPanel.tsx';
import { PrimaryDocumentLink } from '../../field-work/route/PrimaryDocumentLink.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { KvzCassetteForm } from './KvzCassetteForm.tsx';
import { KvzForm } from './KvzForm.tsx';

/** The data of a cabinet that only administrators can change. */
export function KvzDetails({ kvz }: { readonly kvz: KvzDetail }) {
  const { t } = useTexts();
  return (
    <>
      <section className="panel">
        <h2>{t('editKvz')}</h2>
        <KvzForm projectId={kvz.projectId} kvz={kvz} />
      </section>
      <CollapsibleSection title={t('plannedCassettes')}>
        <KvzCassetteForm kvz={kvz} />
      </CollapsibleSection>
      <PrimaryDocumentLink projectId={kvz.projectId} />
      <ObjectEditTools projectId={kvz.projectId} kind="Kvz" id={kvz.id} canEdit />
      <HistoryPanel projectId={kvz.projectId} kvzId={kvz.id} />
    </>
  );
}
