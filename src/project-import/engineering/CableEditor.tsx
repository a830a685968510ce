import { useTexts } from '../../translations/useTexts.ts';
import { EditorFrame } from './EditorFrame.tsx';
import type { EditorProps } from './EditorProps.ts';

interface Props extends EditorProps {
  readonly cableId: string;
}

export function CableEditor({ onClose }: Props) {
  const { t } = useTexts();
  return <EditorFrame title={t('projectImport.engineering.editors.cableTitle')} onClose={onClose} />;
}
