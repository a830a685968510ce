import { ChevronUp, Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import type { FormState } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useTexts } from '../../translations/useTexts.ts';

/** A form for a new entry, which can be closed without losing the input. */
export interface Addition {
  readonly isOpen: boolean;
  readonly setIsOpen: (isOpen: boolean) => void;
  readonly form: FormState;
}

interface ToggleProps {
  readonly addition: Addition;
  readonly label: string;
  /** Whether the button shows no text on phones, only its icon. */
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
  /** Whether all required fields are filled in. */
  readonly canSave: boolean;
  readonly children: ReactNode;
}

/** The form while it is open, and a confirmation after it has saved. */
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
  return (
    <section className="panel">
      <h2 ref={heading} tabIndex={-1}>
        {title}
      </h2>
      <VersionedForm
        form={addition.form}
        keepsInputOnCancel
        canSave={canSave}
        onCancel={() => addition.setIsOpen(false)}
      >
        {children}
      </VersionedForm>
    </section>
  );
}
