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
  /** Beside work nothing may move the line under the thumb: good news floats and goes by itself. */
  readonly isFleeting: boolean;
}

/** What came of the last action or entry. */
export function FieldMessages({ result, errorCode, isFleeting }: Props) {
  const { t, tFirst } = useTexts();
  const hasFailed = result.error !== undefined;
  const code = hasFailed ? fieldErrorCode(result.error) : errorCode;
  const hasPassed = useHasPassed(result, isFleeting);
  return (
    <>
      {code && (
        <p role="alert" className={hasFailed ? 'field-error' : 'work-warning'}>
          {tFirst([`errors.${code}`, `photos.errors.${code}`]) ?? t('offlineField.failed')}
        </p>
      )}
      <div role="status" className={isFleeting ? 'field-notice' : 'field-status'}>
        {result.successKey && !hasPassed && (
          <p className="done-note">
            <Check size={20} aria-hidden />
            {t(result.successKey)}
          </p>
        )}
      </div>
    </>
  );
}

/** Whether the news has been shown for long enough. Each new one begins anew. */
function useHasPassed(result: ActionResult, isFleeting: boolean): boolean {
  const [passed, setPassed] = useState<ActionResult>();
  useEffect(() => {
    if (!isFleeting || !result.successKey) return;
    const timer = setTimeout(setPassed, NOTICE_MS, result);
    return () => clearTimeout(timer);
  }, [result, isFleeting]);
  return passed === result;
}
