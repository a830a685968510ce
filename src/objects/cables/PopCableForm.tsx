import type { Pop } from '../../core/contracts/pops.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import { useTexts } from '../../translations/useTexts.ts';

/** Lays a new cable to a POP. */
export function PopCableForm(_props: { readonly pop: Pick<Pop, 'projectId' | 'id'> }) {
  const { t } = useTexts();
  return <ComingScreen title={t('pop.newCable')} />;
}
