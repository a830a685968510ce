import type { ReactNode } from 'react';
import { ErrorAlert } from '../core/ui/ErrorAlert.tsx';
import { useTexts } from '../translations/useTexts.ts';
import './editing.css';

interface Props {
  readonly isSaving: boolean;
  readonly canSave: boolean;
  readonly onCancel: () => void;
  readonly saveTestId?: string;
  readonly error: unknown;
  /** Good news. */
  readonly notice?: ReactNode;
}

/**
 * The end of a dialog that saves. What became of the save stands with the buttons: further up it could have scrolled
 * out of sight.
 */
export function SaveActions({ isSaving, canSave, onCancel, saveTestId, error, notice }: Props) {
  const { t } = useTexts();
  return (
    <>
      {Boolean(error || notice) && (
        <div className="save-outcome">
          <ErrorAlert error={error} />
          {notice}
        </div>
      )}
      <button type="button" disabled={isSaving} onClick={onCancel}>
        {t('cancel')}
      </button>
      <button type="submit" className="primary" disabled={isSaving || !canSave} data-testid={saveTestId}>
        {t('save')}
      </button>
    </>
  );
}
