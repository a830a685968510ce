import { Link } from 'react-router';
import type { UploadedDocument } from '../../core/contracts/documents.ts';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly document: UploadedDocument;
}

/** Links to the uploaded document, and tells the user if the project already contained the same file. */
export function UploadedNote({ projectId, document }: Props) {
  const { t } = useTexts();
  const { id, title, documentVersion, identicalToId } = document;
  return (
    <p role="status" className="done-note">
      <Link ref={takeLostFocus} to={`/projects/${projectId}/documents/${id}`}>
        {t('documents.openDocument')} · {title} {documentVersion}
      </Link>
      {identicalToId && ` · ${t('documents.identical')}`}
    </p>
  );
}
