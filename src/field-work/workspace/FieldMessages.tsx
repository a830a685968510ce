import { Check } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { fieldErrorCode } from './fieldErrorCode.ts';
import type { ActionResult } from './useFieldActions.ts';

const NOTICE_MS = 3000;

interface Props {
  readonly result: ActionResult;
  /** What else is wrong, while neither failed. */
  readonly errorCode?: string | null;
  /** Beside the work itself, the control that was pressed tells already: good news is only read out. */
  readonly isAtObject: boolean;
  /** It goes by itself; else it stays until the next action. */
  readonly isPassing: boolean;
  /** Nothing is waiting for delivery any more. */
  readonly isDelivered: boolean;
}

/** What came of the last action or entry. */
export function FieldMessages({ result, errorCode, isAtObject, isPassing, isDelivered }: Props) {
  const { t, tFirst } = useTexts();
  const { successKey } = result;
  const hasFailed = result.error !== undefined;
  const code = hasFailed ? fieldErrorCode(result.error) : errorCode;
  const hasPassed = useHasPassed(result) && isPassing;
  const isTrue = successKey !== 'offlineField.saved' || !isDelivered;
  const news = successKey && isTrue && !hasPassed && t(successKey);
  return (
    <>
      {code && (
        <p role="alert" className={hasFailed ? 'field-error sticky' : 'work-warning'}>
          {tFirst([`errors.${code}`, `photos.errors.${code}`]) ?? t('offlineField.failed')}
        </p>
      )}
      <div role="status" className={isAtObject ? 'read-out' : 'field-notice'}>
        {news && isAtObject && news}
        {news && !isAtObject && (
          <p className="done-note">
            <Check size={20} aria-hidden />
            {news}
          </p>
        )}
      </div>
    </>
  );
}

/** Whether the news has stood for long enough. Each new one begins anew. */
function useHasPassed(result: ActionResult): boolean {
  const [passed, setPassed] = useState<ActionResult>();
  useEffect(() => {
    if (!result.successKey) return;
    const timer = setTimeout(setPassed, NOTICE_MS, result);
    return () => clearTimeout(timer);
  }, [result]);
  return passed === result;
}
