import { Link } from 'react-router';
import type { ErrorReportStatus } from '../../../core/contracts/errorReports.ts';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { DecisionButton } from '../../../editing/reason/DecisionButton.tsx';
import { SharedReasonField } from '../../../editing/reason/SharedReasonField.tsx';
import { useAskedReason } from '../../../editing/reason/useAskedReason.ts';
import { useTexts } from '../../../translations/useTexts.ts';

interface Props {
  /** The page on which the reported object can be corrected. */
  readonly route: string;
  readonly reason: string;
  readonly isBusy: boolean;
  readonly onReason: (reason: string) => void;
  readonly onReview: (status: ErrorReportStatus) => void;
}

/** The controls with which an administrator decides on a report. */
export function ReportReview({ route, isBusy, onReview, ...typed }: Props) {
  const { t } = useTexts();
  const reason = useAskedReason(typed.reason, typed.onReason);
  return (
    <div className="review">
      <SharedReasonField reason={reason} label={t('editing.reason')} />
      <div className="actions">
        <Link to={route} className="button">
          {t('stage322.startCorrection')}
        </Link>
        <RunButton disabled={isBusy} onClick={() => onReview('REVIEWING')}>
          {t('stage322.reportStatus.REVIEWING')}
        </RunButton>
        {(['DONE', 'REJECTED'] as const).map((next) => (
          <DecisionButton key={next} reason={reason} disabled={isBusy} onClick={() => onReview(next)}>
            {t(`stage322.reportStatus.${next}`)}
          </DecisionButton>
        ))}
      </div>
    </div>
  );
}
