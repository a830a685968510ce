import { useTexts } from '../../translations/useTexts.ts';
import { previewFolders } from './previewFolders.ts';

interface Props {
  readonly typedName: string;
  readonly organizationName: string;
}

export function FolderPreview({ typedName, organizationName }: Props) {
  const { t } = useTexts();
  return (
    <div className="cloud-folders">
      <h3>{t('cloudStorage.folderPreviewTitle')}</h3>
      <ul>
        {previewFolders(typedName, organizationName).map((path) => (
          <li key={path} className="cloud-path">
            {path}
          </li>
        ))}
      </ul>
    </div>
  );
}
