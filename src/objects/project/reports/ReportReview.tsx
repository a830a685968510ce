import { useId } from 'react';
import { Link } from 'react-router';
import type { ErrorReportStatus } from '../../../core/contracts/errorReports.ts';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { isReason } from '../../../editing/isReason.ts';
import { useTexts } from '../../../translations/useTexts.ts';

export interface Review {
  readonly reason: string;
  readonly isBusy: boolean;
  readonly onReason: (reason: string) => void;
  readonly onReview: (status: ErrorReportStatus) => void;
}

interface Props extends Review {
  /** Where the object is corrected. */
  readonly route: string;
}

/** What an administrator decides about a report. */
export function ReportReview({ route, reason, isBusy, onReason, onReview }: Props) {
  const { t } = useTexts();
  const waitId = useId();
  const canDecide = isReason(reason);
  return (
    <div className="review">
      <label>
        <span>
          {t('editing.reason')} {!canDecide && <small id={waitId}>{t('planning.reasonFirst')}</small>}
        </span>
        <textarea
          rows={1}
          maxLength={4000}
          value={reason}
          onChange={({ target }) => onReason(target.value)}
        />
      </label>
      <div className="actions">
        <Link to={route} className="button">
          {t('stage322.startCorrection')}
        </Link>
        {(['REVIEWING', 'DONE', 'REJECTED'] as const).map((next) => {
          const isWaiting = next !== 'REVIEWING' && !canDecide;
          return (
            <RunButton
              key={next}
              disabled={isBusy || isWaiting}
              aria-describedby={isWaiting ? waitId : undefined}
              onClick={() => onReview(next)}
            >
              {t(`stage322.reportStatus.${next}`)}
            </RunButton>
          );
        })}
      </div>
    </div>
  );
}
