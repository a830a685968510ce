import { useId, useState } from 'react';
import { Link } from 'react-router';
import type { ErrorReport, ErrorReportStatus } from '../../../core/contracts/errorReports.ts';
import { formatDateTime } from '../../../core/display/formatDateTime.ts';
import { joinKind } from '../../../core/display/joinKind.ts';
import { isNamedByCable, nameLoggedRecord } from '../../../core/display/nameListedRecord.ts';
import { StatusBadge } from '../../../core/ui/StatusBadge.tsx';
import { useProjectCables } from '../../../editing/cables/useProjectCables.ts';
import { nameField } from '../../../editing/dialog/nameFieldValue.ts';
import { useKeptInput } from '../../../editing/forms/useKeptInput.ts';
import { objectRoute } from '../../../editing/objectRoute.ts';
import { SavingNote } from '../../../editing/writing/SavingNote.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { ReportReview } from './ReportReview.tsx';

interface Props {
  readonly projectId: string;
  readonly report: ErrorReport;
  /** Only for administrators. */
  readonly review?: Review | undefined;
}

interface Review {
  readonly isBusy: boolean;
  /** `onStored` clears the typed reason, unless the user has changed it in the meantime. */
  readonly onReview: (next: ErrorReportStatus, reason: string, onStored: () => void) => void;
}

/** The badge colours of comparable states of construction work. */
const badges = {
  OPEN: 'NOT_STARTED',
  REVIEWING: 'IN_PROGRESS',
  DONE: 'COMPLETED',
  REJECTED: 'ARCHIVED',
} as const satisfies Record<ErrorReportStatus, string>;

export function ErrorReportRow({ projectId, report, review }: Props) {
  const { t, tFirst, locale } = useTexts();
  const headingId = useId();
  const [reason, typeReason, forgetSent] = useKeptInput(
    `report:${report.id}`,
    () => '',
    (typed) => typed.trim() !== '',
  );
  // Fixed at the first render, so that the section doesn't close as soon as the user has decided.
  const [isDue] = useState(report.status === 'OPEN' || report.status === 'REVIEWING' || reason !== '');
  const cables = useProjectCables(projectId, isNamedByCable(report.object.kind));
  const { status, statusNote, entityType, object, authorName, createdAt, changes } = report;
  const kind = tFirst([`editing.objects.${entityType}`]) ?? entityType;
  const label = nameLoggedRecord(object, kind, cables);
  const route = objectRoute(projectId, object);
  const statusText = t(`stage322.reportStatus.${status}`);
  const note = statusNote && `${statusText}: ${statusNote}`;
  const decision = review && (
    <ReportReview
      route={route}
      isBusy={review.isBusy}
      reason={reason}
      onReason={typeReason}
      onReview={(next) => review.onReview(next, reason, forgetSent)}
    />
  );
  return (
    <li>
      <article aria-labelledby={headingId}>
        <div className="heading">
          <h3 id={headingId}>
            <Link to={route}>{joinKind(kind, label)}</Link>
          </h3>
          <StatusBadge status={badges[status] ?? status} label={statusText} />
        </div>
        <small>
          {authorName} · {formatDateTime(createdAt, locale)}
        </small>
        <p>
          {nameField(changes.field)}: {changes.incorrect} → <b>{changes.suggested}</b>
        </p>
        {changes.comment && <p className="written">{changes.comment}</p>}
        <p className="written status-note">{review?.isBusy ? <SavingNote>{note}</SavingNote> : note}</p>
        {decision &&
          (isDue ? (
            decision
          ) : (
            <details>
              <summary>{t('stage322.decideAnew')}</summary>
              {decision}
            </details>
          ))}
      </article>
    </li>
  );
}
