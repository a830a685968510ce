import { useTexts } from '../../translations/useTexts.ts';
import { EditorFrame } from './EditorFrame.tsx';
import type { EditorProps } from './EditorProps.ts';

export function ObjectsEditor({ onClose }: EditorProps) {
  const { t } = useTexts();
  return <EditorFrame title={t('projectImport.engineering.editors.objectsTitle')} onClose={onClose} />;
}
