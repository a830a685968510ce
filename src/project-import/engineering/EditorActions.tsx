import { useRef } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { useFocusWhenLost } from '../shared/useFocusWhenLost.ts';
import { HeldImpact } from './HeldImpact.tsx';
import type { EngineeringWork } from './useEngineeringAction.ts';

interface Props<Wish> {
  readonly work: EngineeringWork<Wish>;
  readonly onCheck: () => void;
  readonly onCancel: () => void;
  /** Something that the action needs isn't there yet. */
  readonly isIncomplete?: boolean;
  /** What is saved isn't what is typed, so that this stays. */
  readonly keepsInput?: boolean;
}

/** What ends an editor: the check of what is typed, and after it the impact to be confirmed. */
export function EditorActions<Wish>({ work, onCheck, onCancel, isIncomplete, keepsInput }: Props<Wish>) {
  const { t } = useTexts();
  const check = useRef<HTMLButtonElement>(null);
  useFocusWhenLost(check, work.impact ? 'checked' : 'open');
  if (work.impact) return <HeldImpact work={work} keepsInput={keepsInput} />;
  return (
    <div className="actions">
      <button
        type="button"
        ref={check}
        className="primary"
        disabled={!work.canSend || isIncomplete}
        onClick={onCheck}
      >
        {t('projectImport.engineering.actions.checkImpact')}
      </button>
      <button type="button" disabled={work.isBusy} onClick={onCancel}>
        {t('projectImport.engineering.actions.cancel')}
      </button>
    </div>
  );
}
