import { Archive, Star } from 'lucide-react';
import { Link } from 'react-router';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { currencyOf, nameDocument } from './describeDocument.ts';
import { FileSummary } from './FileSummary.tsx';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  /** What only administrators do with it. */
  readonly office:
    | { readonly isBusy: boolean; readonly onPrimary: () => void; readonly onWithdraw: () => void }
    | undefined;
}

export function DocumentRow({ projectId, document, office }: Props) {
  const { t, locale } = useTexts();
  const { id, status, isCurrent, isPrimary, uploadedBy, createdAt } = document;
  const { linkedObjects: linked, entryCount: entries, conflictCount: conflicts } = document;
  return (
    <li className="document-row">
      <h3>
        <Link to={`/projects/${projectId}/documents/${id}`}>{nameDocument(document)}</Link>
      </h3>
      {office && (
        <div className="actions">
          {isCurrent && !isPrimary && (
            <button
              type="button"
              className="icon"
              title={t('manualPlanning.setPrimary')}
              aria-label={t('manualPlanning.setPrimary')}
              disabled={office.isBusy}
              onClick={office.onPrimary}
            >
              <Star size={20} aria-hidden />
            </button>
          )}
          <button
            type="button"
            className="icon"
            title={t('manualPlanning.archivePdf')}
            aria-label={t('manualPlanning.archivePdf')}
            disabled={office.isBusy}
            onClick={office.onWithdraw}
          >
            <Archive size={20} aria-hidden />
          </button>
        </div>
      )}
      <p className="about soft">
        <StatusBadge status={status} label={t(`documents.statuses.${status}`)} />{' '}
        {isPrimary && <b>{t('manualPlanning.primaryPdf')} · </b>}
        {t(currencyOf(document))} · {uploadedBy.name} · {formatDateTime(createdAt, locale)} ·{' '}
        <FileSummary {...document} /> · {t('documents.objectCounts', { linked, entries, conflicts })}
      </p>
    </li>
  );
}
