import { ArrowLeft } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';

/** Leads from a row back to the task that it was opened for, or to the next task if that one is resolved. */
export function BackToTask({ onPress }: { readonly onPress: () => void }) {
  const { t } = useTexts();
  return (
    <button type="button" onClick={onPress}>
      <ArrowLeft size={20} aria-hidden /> {t('projectImport.excel.backToTask')}
    </button>
  );
}
