import { Eye } from 'lucide-react';
import type { PageSource } from '../../core/contracts/importPreview.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { ShowInPdf } from './PdfFocusTarget.ts';
import './showInPdf.css';

interface Props {
  readonly source: PageSource;
  /** Names the record, for screen readers and in the viewer. */
  readonly label: string;
  readonly onShowInPdf: ShowInPdf | undefined;
}

/** Opens the source PDF at the place of a record. Renders nothing if the record's page is unknown. */
export function ShowInPdfButton({ source, label, onShowInPdf }: Props) {
  const { t } = useTexts();
  const { sourcePage: page, sourceRegion: region = null } = source;
  if (!onShowInPdf || !page) return null;
  const text = t('projectImport.smartReview.viewInPdf');
  return (
    <button
      type="button"
      className="import-show-in-pdf"
      aria-label={`${text}: ${label}`}
      onClick={() => onShowInPdf({ page, region, label })}
    >
      <Eye size={20} aria-hidden />
      <span>{text}</span>
    </button>
  );
}
