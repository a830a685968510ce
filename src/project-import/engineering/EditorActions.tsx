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
  /** What has to be there before the check. */
  readonly missing?: string | undefined;
  /** Another button comes before the check. */
  readonly isSecond?: boolean;
  /** What is saved isn't what is typed, so that this stays. */
  readonly keepsInput?: boolean;
}

/** What ends an editor: the check of what is typed, and after it the impact to be confirmed. */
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
