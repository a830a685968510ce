import { type ReactNode, useRef } from 'react';
import { useFocusOpenerOnUnmount } from './useFocusOpenerOnUnmount.ts';
import { useReturningFocus } from './useReturningFocus.ts';

interface Props {
  readonly isSaving: boolean;
  readonly onSubmit: () => void;
  readonly className?: string;
  /** What one fills in: out of reach while the form saves. */
  readonly fields: ReactNode;
  /** How it went, and the buttons: whoever has pressed one stays on it. */
  readonly children?: ReactNode;
}

/** A form that is sent once, however often it is asked to. It tells in the house's own words what is wrong with its input. */
export function SavingForm({ isSaving, onSubmit, className = 'stack', fields, children }: Props) {
  const content = useRef<HTMLDivElement>(null);
  useReturningFocus(content, isSaving);
  useFocusOpenerOnUnmount();
  return (
    <form
      className={className}
      noValidate
      aria-busy={isSaving}
      onSubmit={(event) => {
        event.preventDefault();
        if (!isSaving) onSubmit();
      }}
    >
      <div ref={content} className="fields" inert={isSaving}>
        {fields}
      </div>
      {children}
    </form>
  );
}
