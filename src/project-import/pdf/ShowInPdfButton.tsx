import { Eye } from 'lucide-react';
import type { PageSource } from '../../core/contracts/importPreview.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { ShowInPdf } from './PdfFocusTarget.ts';
import './showInPdf.css';

interface Props {
  readonly source: PageSource;
  /** What is shown there. */
  readonly label: string;
  readonly onShowInPdf: ShowInPdf | undefined;
}

/** Leads from a record to where the source PDF says so; nothing for one whose page isn't known. */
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
