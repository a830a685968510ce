import { X } from 'lucide-react';
import { type FormEvent, type ReactNode, type SyntheticEvent, useId, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { ariaDisabledWhile } from './ariaDisabledWhile.ts';
import { ignoreSecondTap } from './ignoreSecondTap.ts';
import { useReturningFocus } from './useReturningFocus.ts';

export interface ModalProps {
  readonly title: ReactNode;
  readonly children?: ReactNode;
  /** The buttons at the end, which are always visible. The main button comes last, where the thumb is. */
  readonly actions?: ReactNode;
  /** Called for Escape, the system's Back gesture and the close button, but not while the dialog is busy. */
  readonly onClose: () => void;
  readonly busy?: boolean;
  /** Whether a tap outside the dialog closes it, too. Only for dialogs without input. */
  readonly closesOnOutsideTap?: boolean;
  /** Makes the dialog a form. Its main button then needs the type "submit". */
  readonly onSubmit?: () => void;
  /** The label of a close button in the corner. Without a label, there is no such button. */
  readonly closeLabel?: string;
  readonly closeTestId?: string;
  readonly testId?: string;
  /** For dialogs with a custom layout. */
  readonly className?: string;
}

/**
 * The base of all dialogs, open while it is rendered. It blocks the page behind it and returns the focus when it
 * closes. The first focus goes to the element marked `data-autofocus`, or else to the dialog itself, whose text can
 * then be scrolled with the keyboard.
 */
export function Modal(props: ModalProps) {
  const { title, children, actions, onClose, busy = false, onSubmit, closeLabel } = props;
  const look = props.className ? `modal ${props.className}` : 'modal';
  const dialog = useRef<HTMLDialogElement>(null);
  const titleId = useId();

  useLayoutEffect(() => {
    const element = dialog.current;
    if (!element) return;
    open(element);
    ignoreSecondTap();
    return () => {
      element.close();
      ignoreSecondTap();
    };
  }, []);
  useReturningFocus(dialog, busy);

  function requestClose(event: SyntheticEvent) {
    // A file field inside the dialog also sends "cancel" if the user picks no file.
    if (event.target !== event.currentTarget) return;
    event.preventDefault();
    if (!busy) onClose();
  }

  function submit(event: FormEvent) {
    event.preventDefault();
    // Otherwise React would pass the event on to a form around the component that renders the dialog.
    event.stopPropagation();
    if (!busy) onSubmit?.();
  }

  const content = (
    <>
      <div className="modal-head">
        <h2 id={titleId}>{title}</h2>
        {closeLabel && (
          <button
            type="button"
            className="icon"
            aria-label={closeLabel}
            onClick={onClose}
            data-testid={props.closeTestId}
            {...ariaDisabledWhile(busy)}
          >
            <X size={24} aria-hidden />
          </button>
        )}
      </div>
      {children}
      {actions && <div className="actions">{actions}</div>}
    </>
  );

  return createPortal(
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape also closes the dialog, through onCancel
    <dialog
      ref={dialog}
      className="modal-backdrop"
      aria-labelledby={titleId}
      onCancel={requestClose}
      onClick={props.closesOnOutsideTap ? requestClose : undefined}
      // Browsers close a dialog at the second Escape even if the page prevents it, so it is opened again.
      onClose={(event) => event.currentTarget.open || open(event.currentTarget)}
      data-testid={props.testId}
    >
      {onSubmit ? (
        <form className={look} noValidate tabIndex={-1} onSubmit={submit}>
          {content}
        </form>
      ) : (
        <div className={look} tabIndex={-1}>
          {content}
        </div>
      )}
    </dialog>,
    document.body,
  );
}

function open(dialog: HTMLDialogElement) {
  dialog.showModal();
  const first = dialog.querySelector('[data-autofocus]') ?? dialog.firstElementChild;
  if (first instanceof HTMLElement) first.focus();
}
