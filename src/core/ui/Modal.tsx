import { X } from 'lucide-react';
import { type FormEvent, type ReactNode, type SyntheticEvent, useId, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { ariaDisabledWhile } from './ariaDisabledWhile.ts';
import { useReturningFocus } from './useReturningFocus.ts';

export interface ModalProps {
  readonly title: ReactNode;
  readonly children?: ReactNode;
  /** The buttons at the end, always in sight; the main one last, where the thumb is. */
  readonly actions?: ReactNode;
  /** Asked for by Escape, the system's Back gesture and the close button. Not asked for while busy. */
  readonly onClose: () => void;
  readonly busy?: boolean;
  /** A tap beside the dialog closes it too: for one that holds no input. */
  readonly closesOnOutsideTap?: boolean;
  /** Makes the dialog a form, whose main button is then of type "submit". */
  readonly onSubmit?: () => void;
  /** Names a close button in the corner; without it there is none. */
  readonly closeLabel?: string;
  readonly closeTestId?: string;
  readonly testId?: string;
  /** For a dialog that is arranged in its own way. */
  readonly className?: string;
}

/**
 * The one dialog. It is open while it is rendered: the page behind it can't be reached, and the focus returns to where
 * it was. The first focus goes to the element marked `data-autofocus`, else to the dialog itself, whose text can then
 * be scrolled with the keys.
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
    return () => {
      element.close();
      ignoreSecondTap();
    };
  }, []);
  useReturningFocus(dialog, busy);

  function requestClose(event: SyntheticEvent) {
    // A file field inside reports its own "cancel" when no file is picked.
    if (event.target !== event.currentTarget) return;
    event.preventDefault();
    if (!busy) onClose();
  }

  function submit(event: FormEvent) {
    event.preventDefault();
    // The page may hold a form around the place where the dialog is rendered.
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
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape does the same, through onCancel
    <dialog
      ref={dialog}
      className="modal-backdrop"
      aria-labelledby={titleId}
      onCancel={requestClose}
      onClick={props.closesOnOutsideTap ? requestClose : undefined}
      // Browsers close a dialog on a second Escape whatever the page says.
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

/** A double tap on the button that closes a dialog mustn't press what the dialog has covered. */
function ignoreSecondTap() {
  const stop = () => window.removeEventListener('click', ignore, true);
  const ignore = (event: MouseEvent) => {
    // A first tap elsewhere: what follows has nothing to do with the dialog.
    if (event.detail < 2) return stop();
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('click', ignore, true);
  setTimeout(stop, 500);
}

function open(dialog: HTMLDialogElement) {
  dialog.showModal();
  const first = dialog.querySelector('[data-autofocus]') ?? dialog.firstElementChild;
  if (first instanceof HTMLElement) first.focus();
}
