import type { PreviewMuffe } from '../../core/contracts/importPreview.ts';
import { joinMuffe } from '../../core/display/joinMuffe.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { PreviewRow } from './PreviewRow.tsx';

export function MuffeRow({ muffe }: { readonly muffe: PreviewMuffe }) {
  const { t } = useTexts();
  return (
    <PreviewRow
      title={joinMuffe(muffe.schachtNumber, muffe.designation)}
      badge={t(`projectImport.preview.roles.${muffe.role}`)}
      place={muffe.schachtAddress}
    >
      {t('projectImport.preview.linkedCables')}: {muffe.cableDesignations.join(', ') || '—'}
    </PreviewRow>
  );
}
