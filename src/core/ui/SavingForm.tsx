import { type ReactNode, useRef } from 'react';
import { openInvalidFolds } from './openInvalidFolds.ts';
import { useFocusOpenerOnUnmount } from './useFocusOpenerOnUnmount.ts';
import { useReturningFocus } from './useReturningFocus.ts';

interface Props {
  readonly isSaving: boolean;
  readonly onSubmit: () => void;
  readonly className?: string;
  /** The input fields, which are inert while the form is saving. */
  readonly fields: ReactNode;
  /** The result and the buttons. They aren't inert, so that a clicked button keeps the focus. */
  readonly children?: ReactNode;
}

/**
 * A form that isn't sent again while it is saving. Turns off the browser's validation messages, since the app shows
 * its own.
 */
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
        openInvalidFolds(event.currentTarget);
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
