import { ChevronUp, Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import type { FormState } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useTexts } from '../../translations/useTexts.ts';

/** A form that one opens to add something, and closes without losing what was typed. */
export interface Addition {
  readonly isOpen: boolean;
  readonly setIsOpen: (isOpen: boolean) => void;
  readonly form: FormState;
}

interface ToggleProps {
  readonly addition: Addition;
  readonly label: string;
  /** On a phone the button is only its sign. */
  readonly isQuiet?: boolean;
}

export function AdditionToggle({ addition, label, isQuiet = false }: ToggleProps) {
  const { isOpen, setIsOpen, form } = addition;
  return (
    <RunButton
      className={isOpen ? undefined : 'primary'}
      aria-label={label}
      aria-expanded={isOpen}
      disabled={form.isSaving}
      onClick={() => setIsOpen(!isOpen)}
    >
      {isOpen ? <ChevronUp size={20} aria-hidden /> : <Plus size={20} aria-hidden />}
      <span className={isQuiet ? 'v-desktop-only' : undefined}>{label}</span>
    </RunButton>
  );
}

interface FormProps {
  readonly addition: Addition;
  readonly title: string;
  /** Whether what must be filled in is. */
  readonly canSave: boolean;
  readonly children: ReactNode;
}

/** The open form, or once it has saved, that it has. */
export function StockForm(props: FormProps) {
  const { t } = useTexts();
  const { isOpen, form } = props.addition;
  if (isOpen) return <OpenForm {...props} />;
  if (!form.isSaved) return null;
  return (
    <p role="status" className="done-note">
      {t('saved')}
    </p>
  );
}

function OpenForm({ addition, title, canSave, children }: FormProps) {
  const heading = useFocusOnMount<HTMLHeadingElement>();
  // Its own "cancel" only closes it.
  const { discard: _, ...form } = addition.form;
  return (
    <section className="panel">
      <h2 ref={heading} tabIndex={-1}>
        {title}
      </h2>
      <VersionedForm form={form} canSave={canSave} onCancel={() => addition.setIsOpen(false)}>
        {children}
      </VersionedForm>
    </section>
  );
}
