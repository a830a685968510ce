import type { KvzDetail } from '../../core/contracts/kvz.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import { PrimaryDocumentLink } from '../../field-work/route/PrimaryDocumentLink.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ObjectToolsPlace } from '../ObjectToolsPlace.tsx';
import { KvzCassetteForm } from './KvzCassetteForm.tsx';
import { KvzForm } from './KvzForm.tsx';

/** What the office corrects at a cabinet. */
export function KvzDetails({ kvz }: { readonly kvz: KvzDetail }) {
  const { t } = useTexts();
  return (
    <>
      <ObjectToolsPlace canEdit />
      <section className="panel">
        <h2>{t('editKvz')}</h2>
        <KvzForm projectId={kvz.projectId} kvz={kvz} />
      </section>
      <CollapsibleSection title={t('plannedCassettes')}>
        <KvzCassetteForm kvz={kvz} />
      </CollapsibleSection>
      <PrimaryDocumentLink projectId={kvz.projectId} />
      <ComingScreen title={t('history')} />
    </>
  );
}
