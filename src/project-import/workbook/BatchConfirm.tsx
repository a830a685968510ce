import { TextField } from '../../core/ui/TextField.tsx';
import { isReason } from '../../editing/isReason.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly count: number;
  /** As typed; none while it isn't asked for. */
  readonly reason: string | undefined;
  readonly canWrite: boolean;
  readonly onOpen: () => void;
  readonly onReason: (reason: string) => void;
  readonly onClose: () => void;
  readonly onConfirm: (reason: string) => void;
}

/** Confirms the rows of a whole group, once somebody has said why. */
export function BatchConfirm({ count, reason, canWrite, onOpen, onReason, onClose, onConfirm }: Props) {
  const { t } = useTexts();
  if (reason === undefined) {
    return (
      <button type="button" disabled={!canWrite} onClick={onOpen}>
        {t('projectImport.excel.batchConfirmOpen', { count })}
      </button>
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
        value={reason}
        onChange={({ target }) => onReason(target.value)}
      />
      <div className="actions">
        <button type="submit" className="primary" disabled={!canConfirm}>
          {t('projectImport.excel.batchConfirmApply', { count })}
        </button>
        <button type="button" onClick={onClose}>
          {t('projectImport.excel.cancel')}
        </button>
      </div>
    </form>
  );
}
