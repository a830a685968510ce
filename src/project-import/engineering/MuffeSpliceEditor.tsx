import { useTexts } from '../../translations/useTexts.ts';
import { EditorFrame } from './EditorFrame.tsx';
import type { EditorProps } from './EditorProps.ts';

interface Props extends EditorProps {
  readonly muffeId: string;
}

export function MuffeSpliceEditor({ onClose }: Props) {
  const { t } = useTexts();
  return <EditorFrame title={t('projectImport.engineering.editors.muffeTitle')} onClose={onClose} />;
}
