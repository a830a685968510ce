import type { UseMutationResult } from '@tanstack/react-query';
import { type FormEvent, type ReactNode, useRef } from 'react';
import { ApiError } from '../core/api/ApiError.ts';
import { ErrorAlert } from '../core/ui/ErrorAlert.tsx';
import { useReturningFocus } from '../core/ui/useReturningFocus.ts';
import { useTexts } from '../translations/useTexts.ts';
import { ValidationAlert } from './ValidationAlert.tsx';

interface Props {
  readonly write: Pick<UseMutationResult, 'isPending' | 'isSuccess' | 'error' | 'reset'>;
  /** Whether it holds what isn't saved. */
  readonly isEdited: boolean;
  readonly canSave?: boolean;
  /** In place of "save". */
  readonly saveLabel?: string;
  /** Whether the input was refused before it was sent. */
  readonly isInvalid?: boolean;
  readonly onSubmit: (event: FormEvent) => void;
  /** Takes the record as it is now in place of what is typed; offered once a colleague's change has come first. */
  readonly onReload?: () => void;
  readonly onCancel?: () => void;
  readonly children: ReactNode;
}

/** The form of a record that stands in a page: out of reach while it saves, and honest about how that went. */
export function RecordForm(props: Props) {
  const { write, isEdited, canSave = true, saveLabel, isInvalid = false } = props;
  const { onSubmit, onReload, onCancel, children } = props;
  const { t } = useTexts();
  const form = useRef<HTMLFormElement>(null);
  const isStale = write.error instanceof ApiError && write.error.code === 'STALE_WRITE';
  useReturningFocus(form, write.isPending);

  return (
    <form
      ref={form}
      className="stack"
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        onSubmit(event);
      }}
      inert={write.isPending}
      aria-busy={write.isPending}
    >
      {children}
      <ValidationAlert invalid={isInvalid} />
      <ErrorAlert error={write.error} />
      <div className="actions">
        <button type="submit" className="primary" disabled={write.isPending || !canSave}>
          {write.isPending ? t('saving') : (saveLabel ?? t('save'))}
        </button>
        {isStale && onReload && (
          <button
            type="button"
            onClick={() => {
              write.reset();
              onReload();
            }}
          >
            {t('editing.reload')}
          </button>
        )}
        {onCancel && (
          <button type="button" onClick={onCancel}>
            {t('cancel')}
          </button>
        )}
      </div>
      {write.isSuccess && !isEdited && (
        <p role="status" className="done-note">
          {t('saved')}
        </p>
      )}
    </form>
  );
}
