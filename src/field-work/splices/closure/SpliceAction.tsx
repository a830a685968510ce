import { Check, Lock, type LucideIcon, TriangleAlert, Upload } from 'lucide-react';
import { useState } from 'react';
import { nameState } from '../../../core/display/nameState.ts';
import { ariaDisabledWhile } from '../../../core/ui/ariaDisabledWhile.ts';
import { flushAndPaint } from '../../../core/ui/flushAndPaint.ts';
import type { TextKey } from '../../../translations/translate.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { describeBlock } from './describeBlock.ts';
import type { SpliceRow } from './MuffeSpliceModel.ts';
import type { SpliceControls } from './SpliceParts.tsx';
import { nameRow } from './spliceWords.ts';

interface Props extends Pick<SpliceControls, 'isBusy' | 'isReadOnly' | 'onComplete'> {
  readonly row: SpliceRow;
  readonly idleKey: TextKey;
}

const SLOW_WRITE_MS = 250;

/**
 * The button that marks a splice as done. Shows success as soon as the step is stored, before the rest of the
 * screen updates. Its size never changes, so that nothing moves under the user's thumb.
 */
export function SpliceAction({ row, idleKey, isBusy, isReadOnly, onComplete }: Props) {
  const { t } = useTexts();
  const [underWay, setUnderWay] = useState<'saving' | 'stored'>();
  const isSaving = underWay === 'saving';
  const isStored = underWay === 'stored';
  const { state } = row;
  const isDone = state === 'COMPLETED' || isStored;
  const localPending = row.localPending || isStored;
  const isBlocked = state === 'BLOCKED';

  async function complete() {
    // Most writes end before the user could read the text that says the splice is being saved.
    const slow = setTimeout(setUnderWay, SLOW_WRITE_MS, 'saving');
    await onComplete(row, () => {
      clearTimeout(slow);
      return flushAndPaint(() => setUnderWay('stored'));
    });
    clearTimeout(slow);
    setUnderWay(undefined);
  }

  function describe(): { readonly Icon?: LucideIcon; readonly text: string; readonly note?: string } {
    if (isDone) {
      const text = t('muffeSplice.splicedDone');
      return localPending ? { Icon: Upload, text, note: t('compactWork.pending') } : { Icon: Check, text };
    }
    if (isReadOnly) return { Icon: Lock, text: t('muffeSplice.readOnlyAction') };
    if (isBlocked) return { Icon: TriangleAlert, text: t('work.states.BLOCKED') };
    const text = t(isSaving ? 'saving' : idleKey);
    return state === 'STARTED' ? { text, note: nameState('ACTIVE') } : { text };
  }

  const { Icon, text, note } = describe();
  return (
    <button
      type="button"
      className={`splice-action ${isDone ? (localPending ? 'pending' : 'done') : ''}`}
      aria-label={`${[text, note].filter(Boolean).join(' ')}: ${nameRow(row)}`}
      aria-pressed={isDone}
      disabled={isBusy || isBlocked || isReadOnly}
      title={isReadOnly ? t('muffeSplice.readOnlyHint') : isBlocked ? describeBlock(row) : undefined}
      onClick={complete}
      {...ariaDisabledWhile(isSaving || isDone)}
    >
      {Icon && <Icon size={20} aria-hidden />}
      <span>
        {text}
        {note && <small> {note}</small>}
      </span>
    </button>
  );
}
