import type { Kvz } from '../../core/contracts/kvz.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { SpliceTaskDirectory } from '../splices/SpliceTaskDirectory.tsx';

/** The splices that concern a cabinet's cables. They are made in closures and POPs, not in the cabinet. */
export function KvzSpliceReference({ kvz }: { readonly kvz: Pick<Kvz, 'id' | 'projectId'> }) {
  const { t } = useTexts();
  return (
    <>
      <p className="soft">{t('routeTrace.kvzSpliceReferenceHint')}</p>
      <SpliceTaskDirectory projectId={kvz.projectId} objectId={kvz.id} />
    </>
  );
}
