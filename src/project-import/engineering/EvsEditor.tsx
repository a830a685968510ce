import { useTexts } from '../../translations/useTexts.ts';
import { EditorFrame } from './EditorFrame.tsx';
import type { EditorProps, OpenEditor } from './EditorProps.ts';

interface Props extends EditorProps {
  readonly cableId: string;
  readonly onOpenEditor?: OpenEditor;
}

export function EvsEditor({ onClose }: Props) {
  const { t } = useTexts();
  return <EditorFrame title={t('projectImport.engineering.editors.evsTitle')} onClose={onClose} />;
}
