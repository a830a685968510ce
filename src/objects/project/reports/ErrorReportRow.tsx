import { useId } from 'react';
import { Link } from 'react-router';
import type { ErrorReport, ErrorReportStatus } from '../../../core/contracts/errorReports.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { formatDateTime } from '../../../core/display/formatDateTime.ts';
import { joinKind } from '../../../core/display/joinKind.ts';
import { StatusBadge } from '../../../core/ui/StatusBadge.tsx';
import { isReason } from '../../../editing/isReason.ts';
import { objectRoute } from '../../../editing/objectRoute.ts';
import { SavingNote } from '../../../editing/SavingNote.tsx';
import { useTexts } from '../../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly report: ErrorReport;
  /** Of an administrator. */
  readonly review?: Review | undefined;
}

interface Review {
  readonly reason: string;
  readonly isBusy: boolean;
  readonly onReason: (reason: string) => void;
  readonly onReview: (status: ErrorReportStatus) => void;
}

/** The colours that work in these states has elsewhere. */
const badges = {
  OPEN: 'NOT_STARTED',
  REVIEWING: 'IN_PROGRESS',
  DONE: 'COMPLETED',
  REJECTED: 'ARCHIVED',
} as const satisfies Record<ErrorReportStatus, string>;

/** What comes next. A report that is settled asks for nothing. */
const nextStatus: Partial<Readonly<Record<ErrorReportStatus, ErrorReportStatus>>> = {
  OPEN: 'REVIEWING',
  REVIEWING: 'DONE',
};

export function ErrorReportRow({ projectId, report, review }: Props) {
  const { t, tFirst, locale } = useTexts();
  const headingId = useId();
  const { status, statusNote, entityType, object, authorName, createdAt, changes } = report;
  const kind = tFirst([`editing.objects.${entityType}`]) ?? entityType;
  const label = cleanLabel(object.label, kind);
  const route = objectRoute(projectId, object);
  const statusText = t(`stage322.reportStatus.${status}`);
  const note = statusNote && `${statusText}: ${statusNote}`;
  return (
    <li>
      <article aria-labelledby={headingId}>
        <div className="heading">
          <h3 id={headingId}>
            <Link to={route}>{joinKind(kind, label)}</Link>
          </h3>
          <StatusBadge status={badges[status]} label={statusText} />
        </div>
        <small>
          {authorName} · {formatDateTime(createdAt, locale)}
        </small>
        <p>
          {tFirst([`editing.fields.${changes.field}`]) ?? changes.field}: {changes.incorrect} →{' '}
          <b>{changes.suggested}</b>
        </p>
        {changes.comment && <p className="written">{changes.comment}</p>}
        <p className="written status-note">{review?.isBusy ? <SavingNote>{note}</SavingNote> : note}</p>
        {review && (
          <div className="review">
            <label>
              {t('editing.reason')}
              <textarea
                rows={1}
                maxLength={4000}
                value={review.reason}
                onChange={({ target }) => review.onReason(target.value)}
              />
            </label>
            <div className="actions">
              <Link to={route} className="button">
                {t('stage322.startCorrection')}
              </Link>
              {(['REVIEWING', 'DONE', 'REJECTED'] as const).map((next) => (
                <button
                  key={next}
                  type="button"
                  className={next === nextStatus[status] ? 'primary' : undefined}
                  disabled={review.isBusy || (next !== 'REVIEWING' && !isReason(review.reason))}
                  onClick={() => review.onReview(next)}
                >
                  {t(`stage322.reportStatus.${next}`)}
                </button>
              ))}
            </div>
          </div>
        )}
      </article>
    </li>
  );
}
