import { useTexts } from '../../translations/useTexts.ts';
import { EditorFrame } from './EditorFrame.tsx';
import type { EditorProps } from './EditorProps.ts';

export function PopEditor({ onClose }: EditorProps) {
  const { t } = useTexts();
  return <EditorFrame title={t('projectImport.engineering.editors.popTitle')} onClose={onClose} />;
}
