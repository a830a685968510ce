import { Check } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { fieldErrorCode } from './fieldErrorCode.ts';
import type { ActionResult } from './useFieldActions.ts';

const NOTICE_MS = 3000;

interface Props {
  readonly result: ActionResult;
  /** Why the device's data can't be read or delivered. Only shown if the last action or entry hasn't failed. */
  readonly errorCode?: string | null;
  /**
   * Whether the screen shows an object. The changed control then already shows success, so only screen readers get
   * the message.
   */
  readonly isAtObject: boolean;
  /** Whether a success message disappears by itself. Otherwise it stays until the next action. */
  readonly isPassing: boolean;
  /**
   * Whether nothing waits for delivery any more. The message that an entry is only stored locally is then outdated.
   */
  readonly isDelivered: boolean;
}

/** Shows the result of the last action or entry. */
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

/** Whether the success message has been shown for long enough. Each new result starts again. */
function useHasPassed(result: ActionResult): boolean {
  const [passed, setPassed] = useState<ActionResult>();
  useEffect(() => {
    if (!result.successKey) return;
    const timer = setTimeout(setPassed, NOTICE_MS, result);
    return () => clearTimeout(timer);
  }, [result]);
  return passed === result;
}
