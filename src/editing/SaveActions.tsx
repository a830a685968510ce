import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly isSaving: boolean;
  readonly canSave: boolean;
  readonly onCancel: () => void;
  readonly saveTestId?: string;
}

/** The buttons at the end of a dialog that saves. */
export function SaveActions({ isSaving, canSave, onCancel, saveTestId }: Props) {
  const { t } = useTexts();
  return (
    <>
      <button type="button" disabled={isSaving} onClick={onCancel}>
        {t('cancel')}
      </button>
      <button type="submit" className="primary" disabled={isSaving || !canSave} data-testid={saveTestId}>
        {t('save')}
      </button>
    </>
  );
}
