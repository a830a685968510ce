import type { Muffe } from '../../core/contracts/muffe.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import { useTexts } from '../../translations/useTexts.ts';

/** Lays a new cable from a closure. */
export function MuffeCableForm(_props: { readonly muffe: Pick<Muffe, 'projectId' | 'id' | 'schachtId'> }) {
  const { t } = useTexts();
  return <ComingScreen title={t('reziz.newCable')} />;
}
