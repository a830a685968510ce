/*
 * Shows installed against planned cassettes and edits the installed number in a dialog. The outer
 * component decides whether the dialog may open and what its upper limit is; the inner one holds
 * the count being edited and sends it. After a save the dialog compares the count it sent with the
 * `installed` prop, so the caller has to pass the new value down once the record has it.
 */
import { Minus, Plus } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { z } from 'zod';
import { RunButton } from '../core/ui/RunButton.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { useVersionedForm } from './forms/useVersionedForm.ts';
import { VersionedForm } from './forms/VersionedForm.tsx';
import { useSingleSave } from './writing/useSingleSave.ts';
import './editing.css';

/**
 * Caps what can be entered here, even if more cassettes are planned.
 */
const LARGEST_COUNT = 10;

interface Props {
  readonly planned: number;
  readonly installed: number;
  readonly disabled?: boolean;
  /** Other controls in the row, such as those for photos and comments. */
  readonly actions?: ReactNode;
  /** Saves the new count with the record's current version. Resolves when the screen shows the new count. */
  readonly onSave: (installed: number) => Promise<unknown>;
}

/** The number of installed cassettes, with a dialog that changes it. */
export function CassetteCountDialog({ planned, installed, disabled = false, actions, onSave }: Props) {
  const { t } = useTexts();
  // The dialog is mounted only while this is true, so each opening starts with fresh state and the
  // current count.
  const [isOpen, setIsOpen] = useState(false);
  // 14 planned give 10, 8 planned give 8, and 0 planned give 0, which disables the edit button. An
  // installed count above the limit disables it too, while one equal to the limit can still be
  // lowered.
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

/**
 * `disabled` is no longer optional here because the outer component has filled in its default.
 */
interface DialogProps extends Required<Omit<Props, 'actions'>> {
  readonly largest: number;
  readonly onClose: () => void;
}

function CountDialog({ planned, installed, largest, disabled, onSave, onClose }: DialogProps) {
  const { t } = useTexts();
  // The count last sent, undefined until the first attempt. It survives a failed save, so a later
  // render can tell that the record has the count after all.
  const [sent, setSent] = useState<number>();
  // True once the record shows what was sent: after sending 4, it turns true when `installed`
  // becomes 4.
  const write = useSingleSave(() => sent === installed);
  const form = useVersionedForm({
    values: { installed, planned },
    version: 'none',
    contract: CassetteCount,
    keptAs: undefined,
    write,
    send(input, then) {
      // An unchanged count closes the dialog without a request.
      if (input.installed === installed) return onClose();
      // Noted before the save starts, so that it is known however the save ends.
      setSent(input.installed);
      void write.save(() => onSave(input.installed), then);
    },
    onSaved: onClose,
  });
  // The count being edited, not the stored one. The buttons move it by 1 and stop at 0 and at
  // `largest`.
  const count = form.values.installed;

  return (
    <VersionedForm form={form} dialog={{ title: t('checklist.CASSETTES'), onClose }} canSave={!disabled}>
      <div className="count-stepper">
        <RunButton
          aria-label={t('cassetteDecrease')}
          disabled={count <= 0}
          onClick={() => form.change({ installed: count - 1 })}
        >
          <Minus size={36} aria-hidden />
        </RunButton>
        <output aria-live="polite">
          {count}/{planned}
        </output>
        <RunButton
          aria-label={t('cassetteIncrease')}
          disabled={count >= largest}
          onClick={() => form.change({ installed: count + 1 })}
        >
          <Plus size={36} aria-hidden />
        </RunButton>
      </div>
    </VersionedForm>
  );
}

/**
 * Checks only for a whole number; the range is kept by the stepper buttons.
 */
const CassetteCount = z.object({ installed: z.int() });
