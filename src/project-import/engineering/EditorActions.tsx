import { useRef } from 'react';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { HeldImpact } from './HeldImpact.tsx';
import type { EngineeringWork } from './useEngineeringAction.ts';

interface Props<Wish> {
  readonly work: EngineeringWork<Wish>;
  readonly onCheck: () => void;
  readonly onCancel: () => void;
  /** Explains what the user still has to enter before the check. */
  readonly missing?: string | undefined;
  /** Whether another button is the main one, so that this one isn't highlighted. */
  readonly isSecond?: boolean;
  /** Whether the form's input isn't part of the saved action and therefore stays. */
  readonly keepsInput?: boolean;
}

/** Shows the button that checks the impact of the input, and afterwards the impact, which the user confirms. */
export function EditorActions<Wish>(props: Props<Wish>) {
  const { work, onCheck, onCancel, missing, isSecond = false, keepsInput } = props;
  const { t } = useTexts();
  const check = useRef<HTMLButtonElement>(null);
  useFocusWhenLost(check, work.impact ? 'checked' : 'open');
  if (work.impact) return <HeldImpact work={work} keepsInput={keepsInput} />;
  return (
    <div className="actions">
      <GatedButton
        ref={check}
        className={isSecond ? undefined : 'primary'}
        isRunning={work.isBusy}
        disabled={!work.canSend}
        disabledReason={missing}
        onClick={onCheck}
      >
        {t('projectImport.engineering.actions.checkImpact')}
      </GatedButton>
      <RunButton disabled={work.isBusy} onClick={onCancel}>
        {t('projectImport.engineering.actions.cancel')}
      </RunButton>
    </div>
  );
}
