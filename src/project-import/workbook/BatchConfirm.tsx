import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { isReason } from '../../editing/reason/isReason.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly count: number;
  /** The reason as the user has entered it. Undefined while the form is closed. */
  readonly reason: string | undefined;
  readonly canWrite: boolean;
  readonly onOpen: () => void;
  readonly onReason: (reason: string) => void;
  readonly onClose: () => void;
  readonly onConfirm: (reason: string) => void;
}

/** Confirms the rows of a whole group, with a reason. */
export function BatchConfirm({ count, reason, canWrite, onOpen, onReason, onClose, onConfirm }: Props) {
  const { t } = useTexts();
  if (reason === undefined) {
    return (
      <RunButton disabled={!canWrite} onClick={onOpen}>
        {t('projectImport.excel.batchConfirmOpen', { count })}
      </RunButton>
    );
  }
  const canConfirm = canWrite && isReason(reason);
  return (
    <form
      className="stack"
      onSubmit={(event) => {
        event.preventDefault();
        if (canConfirm) onConfirm(reason.trim());
      }}
    >
      <TextField
        autoFocus
        label={t('projectImport.excel.reasonPlaceholder')}
        maxLength={500}
        hint={isReason(reason) ? undefined : t('projectImport.conflicts.reasonMinError')}
        value={reason}
        onChange={({ target }) => onReason(target.value)}
      />
      <div className="actions">
        <RunButton type="submit" className="primary" disabled={!canConfirm}>
          {t('projectImport.excel.batchConfirmApply', { count })}
        </RunButton>
        <button type="button" onClick={onClose}>
          {t('projectImport.excel.cancel')}
        </button>
      </div>
    </form>
  );
}
