import { ComingScreen } from '../core/ui/ComingScreen.tsx';
import { useTexts } from '../translations/useTexts.ts';

/** Where an object's own tools will stand: its edit dialog, error reports and history. */
export function ObjectToolsPlace({ canEdit = false }: { readonly canEdit?: boolean }) {
  const { t } = useTexts();
  const tools = [t('editing.report'), t('editing.history')];
  return <ComingScreen title={(canEdit ? [t('edit'), ...tools] : tools).join(' · ')} />;
}
