import { Minus, Plus } from 'lucide-react';
import { type ReactNode, useId, useState } from 'react';
import { ApiError } from '../core/api/ApiError.ts';
import { Modal } from '../core/ui/Modal.tsx';
import { useDirtyFlag } from '../core/ui/useDirtyFlag.ts';
import { useTexts } from '../translations/useTexts.ts';
import { isKnownState } from './isKnownState.ts';
import { SaveActions } from './SaveActions.tsx';
import { useSingleSave } from './useSingleSave.ts';
import './editing.css';

const LARGEST_COUNT = 10;

interface Props {
  readonly planned: number;
  readonly installed: number;
  readonly disabled?: boolean;
  /** Further controls of the row: photo, comment. */
  readonly actions?: ReactNode;
  /** Takes the new count, to be sent with the current version. Done when the screen shows it. */
  readonly onSave: (installed: number) => Promise<unknown>;
}

/** How many cassettes are installed, and the dialog that counts them. */
export function CassetteCountDialog({ planned, installed, disabled = false, actions, onSave }: Props) {
  const { t } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  const largest = Math.min(LARGEST_COUNT, planned);

  return (
    <div className="record-row">
      <p className="grow">
        {t('checklist.CASSETTES')}{' '}
        <b>
          {installed}/{planned}
        </b>
      </p>
      {actions}
      <button
        type="button"
        disabled={disabled || largest === 0 || installed > largest}
        onClick={() => setIsOpen(true)}
      >
        {t('edit')}
      </button>
      {isOpen && (
        <CountDialog
          planned={planned}
          installed={installed}
          largest={largest}
          disabled={disabled}
          onSave={onSave}
          onClose={() => setIsOpen(false)}
        />
      )}
    </div>
  );
}

interface DialogProps extends Required<Omit<Props, 'actions'>> {
  readonly largest: number;
  readonly onClose: () => void;
}

function CountDialog({ planned, installed, largest, disabled, onSave, onClose }: DialogProps) {
  const { t } = useTexts();
  const [count, setCount] = useState(installed);
  const [known, setKnown] = useState([{ installed, planned }]);
  const { isSaving, error, save } = useSingleSave();
  const isStale = !isSaving && !isKnownState({ installed, planned }, known);
  useDirtyFlag(useId(), count !== installed);

  async function submit() {
    if (disabled || isStale) return;
    if (count === installed) return onClose();
    setKnown([...known, { installed: count, planned }]);
    if (await save(() => onSave(count))) onClose();
  }

  return (
    <Modal
      title={t('checklist.CASSETTES')}
      onClose={onClose}
      busy={isSaving}
      onSubmit={submit}
      actions={
        <SaveActions
          isSaving={isSaving}
          canSave={!disabled && !isStale}
          onCancel={onClose}
          error={isStale ? new ApiError(409, 'STALE_WRITE') : error}
        />
      }
    >
      <div className="count-stepper">
        <button
          type="button"
          aria-label={t('cassetteDecrease')}
          disabled={isSaving || count <= 0}
          onClick={() => setCount((current) => Math.max(0, current - 1))}
        >
          <Minus size={36} aria-hidden />
        </button>
        <output aria-live="polite">
          {count}/{planned}
        </output>
        <button
          type="button"
          aria-label={t('cassetteIncrease')}
          disabled={isSaving || count >= largest}
          onClick={() => setCount((current) => Math.min(largest, current + 1))}
        >
          <Plus size={36} aria-hidden />
        </button>
      </div>
    </Modal>
  );
}
