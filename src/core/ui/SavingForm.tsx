import { type ReactNode, useRef } from 'react';
import { useReturningFocus } from './useReturningFocus.ts';

interface Props {
  readonly isSaving: boolean;
  readonly onSubmit: () => void;
  readonly className?: string;
  readonly children: ReactNode;
}

/** A form that is out of reach while it saves. What is wrong with its input is told in the house's own words. */
export function SavingForm({ isSaving, onSubmit, className = 'stack', children }: Props) {
  const form = useRef<HTMLFormElement>(null);
  useReturningFocus(form, isSaving);
  return (
    <form
      ref={form}
      className={className}
      noValidate
      inert={isSaving}
      aria-busy={isSaving}
      onSubmit={(event) => {
        event.preventDefault();
        onSubmit();
      }}
    >
      {children}
    </form>
  );
}
