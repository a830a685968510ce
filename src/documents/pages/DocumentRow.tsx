import { Archive, Star } from 'lucide-react';
import { Link } from 'react-router';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { currencyOf, nameDocument } from './describeDocument.ts';
import { FileSummary } from './FileSummary.tsx';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  /** Actions for administrators. Undefined for other users. */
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
            <IconButton
              icon={Star}
              label={t('manualPlanning.setPrimary')}
              isRunning={office.isBusy}
              onPress={office.onPrimary}
            />
          )}
          <IconButton
            icon={Archive}
            label={t('manualPlanning.archivePdf')}
            isRunning={office.isBusy}
            onPress={office.onWithdraw}
          />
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
