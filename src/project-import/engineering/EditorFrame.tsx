import './engineering.css';
import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly title: string;
  /** Shown above the error text. */
  readonly notes?: ReactNode;
  readonly errorText?: string | undefined;
  readonly onClose: () => void;
  readonly children?: ReactNode;
}

/** The panel around each engineering editor. */
export function EditorFrame({ title, notes, errorText, onClose, children }: Props) {
  const { t } = useTexts();
  return (
    <section className="panel import-editor">
      <header className="import-editor-head">
        <h3 ref={useFocusOnMount<HTMLHeadingElement>()} tabIndex={-1}>
          {title}
        </h3>
        <IconButton icon={X} label={t('projectImport.engineering.actions.close')} onPress={onClose} />
      </header>
      {notes}
      {errorText && (
        <p role="alert" className="write-error">
          {errorText}
        </p>
      )}
      {children}
    </section>
  );
}
