import type { User } from '../../core/contracts/accounts.ts';
import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { HistoryPanel } from '../../editing/history/HistoryPanel.tsx';
import { PrimaryDocumentLink } from '../../field-work/route/PrimaryDocumentLink.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { MuffeCableForm } from '../cables/MuffeCableForm.tsx';
import { MuffeDesignationForm } from './MuffeDesignationForm.tsx';
import { MuffePlan } from './MuffePlan.tsx';

interface Props {
  readonly muffe: MuffeDetail;
  readonly user: User;
}

/** The data of a closure that only administrators can change. */
export function MuffeDetails({ muffe, user }: Props) {
  const { t } = useTexts();
  return (
    <>
      <section className="panel">
        <h2>{t('network.editMuffe')}</h2>
        <MuffeDesignationForm muffe={muffe} />
      </section>
      {!muffe.isHouseDistribution && <MuffePlan muffe={muffe} user={user} />}
      <MuffeCableForm muffe={muffe} />
      <PrimaryDocumentLink projectId={muffe.projectId} />
      <ObjectEditTools projectId={muffe.projectId} kind="Muffe" id={muffe.id} canEdit />
      <HistoryPanel projectId={muffe.projectId} muffeId={muffe.id} />
    </>
  );
}
